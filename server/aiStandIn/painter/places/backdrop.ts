/*
 * Paints a plain wall with a pale disc and the slanted light of a window, for subjects that need
 * no landscape. One pair of colours, pale and deep, runs through all three layers and also through
 * the light that is returned with the spot, which keeps the subject in tune with the wall.
 */
import { MARGIN, Scene } from "../Scene";
import { dab, fade } from "../brushes";
import { clear, mix } from "../colour";
import type { Light } from "../light";
import type { Spot } from "../stage";

export function backdrop(scene: Scene): Spot {
  const { dice, width, height, light } = scene;
  const [pale, deep] =
    light.hour === "night"
      ? dice.pick([
          ["#4a5a9c", "#141a3c"],
          ["#7a4a7c", "#1f1230"],
          ["#3a7a80", "#0c2430"],
        ] as const)
      : dice.pick([
          ["#ffe3cf", "#e59a82"],
          ["#dcebe6", "#7fb0ad"],
          ["#f4e2f0", "#a98fc4"],
          ["#fff0c9", "#e5b15a"],
          ["#dfeaf6", "#7f9fc8"],
          ["#f7d9d6", "#c9656a"],
        ] as const);
  scene.paint(0, (pen) => {
    // The inner circle follows the light while the outer one stays centred, so the wall is
    // brightest on the lit side.
    const wall = pen.createRadialGradient(
      light.from.x * width,
      height * 0.34,
      30,
      width / 2,
      height * 0.5,
      Math.max(width, height) * 0.72,
    );
    wall.addColorStop(0, pale);
    wall.addColorStop(1, deep);
    pen.fillStyle = wall;
    pen.fillRect(-MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN);
  });
  scene.paint(0.1, (pen) => {
    const radius = Math.min(width, height) * dice.between(0.34, 0.42);
    const disc = fade(pen, height * 0.42 - radius, height * 0.42 + radius, [
      [0, clear(mix(pale, "#ffffff", 0.6), 0.95)],
      [1, clear(pale, 0.25)],
    ]);
    pen.fillStyle = disc;
    dab(pen, width / 2, height * 0.44, radius, radius, 0);
  });
  // Paints light that falls in through a window outside the picture.
  const slope = light.from.x < 0.5 ? 0.35 : -0.35;
  const pane = Math.min(width, height) * 0.2;
  const [cornerX, cornerY] = [width * dice.between(0.15, 0.45), height * dice.between(0.06, 0.3)];
  scene.paint(0.2, (pen) => {
    // A filter's blur ignores the pen's transform, so it is scaled by hand and kept at 1 pixel or
    // more.
    pen.filter = `blur(${Math.max(1, Math.round(6 * scene.scale))}px)`;
    // Shears downwards along x only: at a slope of 0.35, a pane 200 wide drops by 70 while its
    // sides stay upright.
    pen.transform(1, slope, 0, 1, cornerX, cornerY);
    pen.fillStyle = clear(mix(pale, "#fffbe8", 0.7), light.hour === "night" ? 0.12 : 0.34);
    for (let row = 0; row < 3; row++)
      for (let column = 0; column < 2; column++)
        pen.fillRect(column * pane * 1.1, row * pane * 1.35, pane, pane * 1.22);
  });
  // A copy, so the scene's own light is unchanged. Hour and weather are replaced too, so code that
  // tests them sees a clear day even at night; the direction and density are kept.
  const gentle: Light = {
    ...light,
    sun: "#fff4e4",
    shade: mix(deep, "#b9a9c8", 0.55),
    haze: pale,
    hour: "day",
    weather: "clear",
  };
  return { foot: height * 0.86, depth: 1, ground: "land", light: gentle };
}
