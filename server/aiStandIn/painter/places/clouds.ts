/*
 * Paints a sky above the clouds, with snowy peaks and four bands of cloud that grow larger towards
 * the camera. The wanted figures then decide the foreground: one that needs land gets a grassy
 * cliff to stand on, otherwise a last bank of cloud closes the picture and the spot floats in the
 * air.
 */
import type { Brief } from "../Brief";
import { MARGIN, Scene } from "../Scene";
import { fade } from "../brushes";
import { clear, mix } from "../colour";
import { figureOf } from "../figures/catalogue";
import { type Line, paintMeadow, paintMountains } from "../land";
import { paintClouds } from "../sky";
import type { Spot } from "../stage";
import { GRASS, sky } from "./growth";

export function clouds(scene: Scene, { figures, season }: Brief): Spot {
  const { dice, height, light } = scene;
  const horizon = height * 0.62;
  sky(scene, horizon, 2);
  paintMountains(scene, {
    depth: 0.18,
    foot: horizon + 70,
    rise: height * 0.2,
    colour: "#6d84a8",
    roughness: 1,
    snow: true,
  });
  for (const [index, depth] of [0.2, 0.34, 0.5, 0.7].entries()) {
    paintClouds(scene, depth, horizon + height * (0.07 + index * 0.1), 6 - index, 120 + index * 55);
    scene.paint(depth, (pen) => {
      const y = horizon + height * (0.05 + index * 0.1);
      // The lowest sky colour, softened by haze, fills in below each band and hides where its
      // clouds end.
      const colour = mix(light.sky[3]!, light.haze, 0.5);
      pen.fillStyle = fade(pen, y, y + height * 0.16, [
        [0, clear(colour, 0)],
        [1, clear(colour, 0.85)],
      ]);
      pen.fillRect(-MARGIN, y, scene.width + 2 * MARGIN, height);
    });
  }
  if (figures.some((kind) => figureOf(kind).ground === "land" && kind !== "train")) {
    const side = dice.chance(0.5) ? 1 : -1;
    // Level on one side and falling away on the other: with side 1 the drop begins at 55% of the
    // width and reaches about 21% of the height at the right edge. The maximum keeps a negative
    // number out of the fractional power, which would give NaN.
    const cliff: Line = (x) =>
      scene.low(0.86) +
      Math.max(0, side * (x / scene.width - 0.55)) ** 1.5 * height * 0.7 +
      9 * Math.sin(x / 60);
    paintMeadow(scene, 0.78, cliff, GRASS[season], ["#ffffff", "#ffe08a"]);
    return { foot: scene.low(0.92), depth: 0.82, ground: "land", grass: GRASS[season] };
  }
  paintClouds(scene, 0.85, height * 1.06, 4, 230);
  // This depth lies between the second and third bands, so nearer clouds can pass in front of the
  // figure.
  return { foot: height * dice.between(0.56, 0.62), depth: 0.45, ground: "air" };
}
