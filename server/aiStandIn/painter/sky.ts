/*
 * Paints the sky from back to front: a colour gradient with thin wisps at depth 0, twinkling stars
 * just before it, then the sun or moon, and heaped clouds at a depth the caller chooses. Colours
 * come from the scene's light, and positions and shapes from its dice and noise. Most of the work
 * happens in callbacks handed to the scene, while the stars are rolled beforehand so that they
 * stay in place during a film.
 */
import { clear, mix, rgbOf } from "./colour";
import { dab, fade, glow, texture } from "./brushes";
import { MARGIN, type Scene } from "./Scene";

export function paintSky(scene: Scene, horizon: number): void {
  const { light, width, noise } = scene;
  // The light has to supply four colours, ordered from the top of the sky down to the horizon.
  const [top, high, low, edge] = light.sky as [string, string, string, string];
  const isNight = light.hour === "night";
  scene.paint(0, (pen) => {
    pen.fillStyle = fade(pen, 0, horizon, [
      [0, top],
      [0.38, high],
      [0.76, low],
      [1, edge],
    ]);
    pen.fillRect(-MARGIN, -MARGIN, width + 2 * MARGIN, scene.height + 2 * MARGIN);
    const region = {
      x: -MARGIN,
      y: -MARGIN,
      width: width + 2 * MARGIN,
      height: horizon + 2 * MARGIN,
    };
    const wisp = rgbOf(isNight ? mix(low, edge, 0.6) : mix(edge, light.sun, 0.6));
    const thickness = light.weather === "clear" ? 0.5 : 0.85;
    texture(pen, region, 0.3, (x, y, out, at) => {
      // Flattens the clouds towards the horizon.
      const lean = 0.4 + 1.4 * Math.max(0, y / horizon);
      // Dividing x by 420 but y by only 90 makes the patches much wider than they are high.
      const cover = noise.layered(x / 420 + 5, (y * lean) / 90, 5);
      out[at] = wisp[0];
      out[at + 1] = wisp[1];
      out[at + 2] = wisp[2];
      // Cover up to 0.5 stays transparent and 0.75 or more is at its thickest. In clear weather a
      // cover of 0.6 gives an opacity of 0.4 * 210 * 0.5 = 42 out of 255.
      out[at + 3] = Math.max(0, Math.min(1, (cover - 0.5) * 4)) * 210 * thickness;
    });
  });
  if (isNight && light.weather !== "rain") scatterStars(scene, horizon);
}

function scatterStars(scene: Scene, horizon: number): void {
  const { dice, width } = scene;
  // The powers gather stars near the top and keep big ones rare: a roll of 0.5 gives a size of
  // only 0.775, and the glow below needs a roll above about 0.91.
  const stars = Array.from({ length: 260 }, () => ({
    x: dice.between(-MARGIN, width + MARGIN),
    y: horizon * dice.roll() ** 1.3 - 20,
    size: 0.7 + 2.4 * dice.roll() ** 5,
    pace: dice.between(0.6, 2.4),
  }));
  scene.animate(0.01, (pen, seconds) => {
    for (const { x, y, size, pace } of stars) {
      // Swings between 0.15 and 0.95. Adding x shifts the rhythm, so that stars don't twinkle in
      // step.
      const strength = 0.55 + 0.4 * Math.sin(seconds * pace + x);
      // Stars fade out towards the horizon, where the factor reaches 0.
      pen.fillStyle = clear("#fff6e0", strength * (1 - y / horizon));
      dab(pen, x, y, size, size, 0);
      if (size > 2.2) glow(pen, x, y, size * 9, "#cfe0ff", strength * 0.35);
    }
  });
}

/** The sun or the moon, with the light around it. */
export function paintDisc(scene: Scene, radius: number): void {
  const { light, width, height, dice } = scene;
  // `light.from` holds shares of the picture's width and height, not units of the scene.
  const [x, y] = [light.from.x * width, light.from.y * height];
  const isNight = light.hour === "night";
  const colour = isNight ? "#fff8e4" : mix(light.sun, "#ffffff", 0.55);
  scene.paint(0.02, (pen) => {
    // With "screen" the two glows can only brighten the sky. The disc itself needs the normal mode
    // again, or the sky would shine through it.
    pen.globalCompositeOperation = "screen";
    glow(
      pen,
      x,
      y,
      radius * 11,
      isNight ? mix(light.haze, "#ffffff", 0.35) : light.sun,
      isNight ? 0.6 : 0.75,
    );
    glow(pen, x, y, radius * 3, colour, 0.7);
    pen.globalCompositeOperation = "source-over";
    pen.fillStyle = colour;
    dab(pen, x, y, radius, radius, 0);
    if (!isNight) return;
    pen.save();
    pen.beginPath();
    pen.arc(x, y, radius, 0, 7);
    // Spots may be centred up to 1.13 radii away, at 0.8 both across and down, so they are cut off
    // at the moon's edge. Only `restore` lifts this clipping again.
    pen.clip();
    for (let index = 0; index < 9; index++) {
      const size = radius * dice.between(0.12, 0.5);
      pen.fillStyle = clear(mix(light.haze, "#d9d0c4", 0.6), 0.16);
      dab(
        pen,
        x + dice.between(-0.8, 0.8) * radius,
        y + dice.between(-0.8, 0.8) * radius,
        size,
        size * 0.8,
        0.3,
      );
    }
    pen.restore();
  });
}

export function paintClouds(
  scene: Scene,
  depth: number,
  y: number,
  count: number,
  size: number,
): void {
  const { light, dice, width, noise } = scene;
  // The side the light comes from, -1 for left. It sets both the lit flank of the clouds and the
  // direction of their drift, which gets faster with a greater depth.
  const side = light.from.x < 0.5 ? -1 : 1;
  const [, high, low, edge] = light.sky as [string, string, string, string];
  const isNight = light.hour === "night";
  const dark = rgbOf(mix(mix(high, low, 0.7), light.shade, 0.3));
  const mid = rgbOf(mix(low, edge, isNight ? 0.35 : 0.7));
  const lit = rgbOf(isNight ? mix(edge, light.sun, 0.3) : mix(edge, "#ffffff", 0.6));
  scene.paint(
    depth,
    (pen) => {
      for (let cloud = 0; cloud < count; cloud++) {
        // Each cloud gets its own slot and a random place within it, so they can't all gather in
        // one spot. With 4 clouds and a width of 800, cloud 1 lies between 160 and 400.
        const centre = ((cloud + dice.between(0, 1)) / count) * (width + 160) - 80;
        const foot = y + dice.between(-0.5, 0.5) * size;
        const reach = size * dice.between(1, 2.2);
        const start = dice.between(0, 200);
        const heaps = Array.from({ length: 9 }, () => {
          const along = dice.between(-0.85, 0.85);
          const breadth = reach * dice.between(0.18, 0.42);
          return {
            along: centre + along * reach,
            height: Math.min(breadth * 1.3, size * (1 - along * along) * dice.between(0.5, 1.25)),
            breadth,
          };
        });
        const thickness = (x: number, atY: number) => {
          let cover = -1;
          for (const { along, height, breadth } of heaps) {
            const [across, up] = [(x - along) / breadth, (foot - atY) / height];
            // A heap counts 1 at the middle of its foot and 0 at its outline. Below the foot the
            // factor 40 ends it after about 0.16 of its height, which gives clouds a flat base.
            cover = Math.max(cover, 1 - across * across - up * up * (up < 0 ? 40 : 1));
          }
          return (
            cover + (noise.layered(x / (size * 0.5) + start, atY / (size * 0.4), 5) - 0.5) * 1.5
          );
        };
        const region = {
          x: centre - reach * 1.35,
          y: foot - size * 1.7,
          width: reach * 2.7,
          height: size * 2.1,
        };
        const step = size * 0.1;
        texture(pen, region, 0.5, (x, atY, out, at) => {
          const here = thickness(x, atY);
          if (here <= 0) return;
          // Compares the cover with that of a point slightly nearer the light. Where the cloud
          // gets thinner that way, the point lies on the lit flank and becomes brighter.
          const towardsLight = thickness(x + side * step, atY - step);
          const rise = Math.max(0, Math.min(1, (foot - atY) / size));
          const share = Math.max(0, Math.min(1, 0.32 + (here - towardsLight) * 0.9 + rise * 0.35));
          // The lower half of `share` blends dark into mid and the upper half mid into lit. A
          // share of 0.68 lies 0.36 of the way from mid to lit.
          const [from, to, between] =
            share < 0.5 ? [dark, mid, share * 2] : [mid, lit, share * 2 - 1];
          for (let channel = 0; channel < 3; channel++)
            out[at + channel] = from[channel]! + (to[channel]! - from[channel]!) * between;
          out[at + 3] = Math.min(1, here * 2.6) * 245;
        });
      }
    },
    { drift: side * -3 * (0.5 + depth) },
  );
}
