/*
 * Paints a water surface, or a wet road, as one layer over the scene so far. `paintWater` takes a
 * flattened copy of the scene, draws it upside down in thin strips below the horizon and lays a
 * colour over it that thickens towards the viewer. Then come either glints or the markings of
 * `paveStreet`, and last a band of haze. Many sizes grow with a share that is 0 at the horizon and
 * 1 at the bottom, which gives the surface its perspective.
 */
import { createCanvas } from "@napi-rs/canvas";
import { dab, fade, wash } from "./brushes";
import { clear, mix } from "./colour";
import { MARGIN, type Pen, type Scene } from "./Scene";

/** Paints water from the horizon down to the lower edge, with a reflection of what is painted so far. */
export function paintWater(
  scene: Scene,
  horizon: number,
  colour: string,
  { roughness = 0.5, depth = 0.45, isStreet = false } = {},
): void {
  const { width, height, dice, light, noise } = scene;
  // Taken before painting starts, so the water doesn't reflect itself.
  const world = scene.flatten();
  const tint = scene.tone(colour, 0.7, 0.4);
  const reach = height + MARGIN - horizon;
  // Scales the reflection down, so that it looks blurred.
  const soft = createCanvas(Math.round(world.width / 3), Math.round(world.height / 3));
  soft.getContext("2d").drawImage(world, 0, 0, soft.width, soft.height);
  // Converts scene units to pixels of `soft`, which also covers the margins above and below.
  const perUnit = soft.height / (height + 2 * MARGIN);
  scene.paint(
    depth,
    (pen) => {
      pen.save();
      pen.beginPath();
      pen.rect(-MARGIN, horizon, width + 2 * MARGIN, reach);
      pen.clip();
      // Draws the reflection in strips, each shifted a little, as by ripples.
      for (let y = 0; y < reach; y += 2) {
        const share = y / reach;
        // The sideways shift grows downwards: its factor is 4 at the horizon and 50 at the bottom,
        // before `roughness`.
        const shift = (noise.at(y / (3 + share * 9), 7) - 0.5) * (4 + share * 46) * roughness;
        // The further down the strip, the higher the row it shows. With no roughness, 100 units
        // below the horizon shows what is 90 above it. `MARGIN` is added because the copy starts
        // that far above the scene, and 0 is the limit at its top.
        const source = Math.max(
          0,
          horizon - y * (0.9 + 0.35 * noise.at(y / 6, 31) * roughness) + MARGIN,
        );
        // The strip is 40 units wider on both sides, so that its shift doesn't bare the edges.
        pen.drawImage(
          soft,
          0,
          Math.max(0, source * perUnit - 2),
          soft.width,
          2,
          -MARGIN - 40 + shift,
          horizon + y,
          width + 2 * MARGIN + 80,
          3,
        );
      }
      pen.fillStyle = fade(pen, horizon, height, [
        [0, clear(tint, 0.18)],
        [0.3, clear(tint, 0.42)],
        [1, clear(mix(tint, light.shade, 0.4), 0.82)],
      ]);
      pen.fillRect(-MARGIN, horizon, width + 2 * MARGIN, reach);
      const crest = mix(light.sky[3]!, light.sun, 0.4);
      const trough = mix(tint, light.shade, 0.5);
      const sunX = light.from.x * width;
      for (let index = 0; index < (isStreet ? 0 : 1500); index++) {
        // The power crowds the glints near the horizon: a roll of 0.5 gives about 0.31.
        const share = dice.roll() ** 1.7;
        const y = horizon + share * reach;
        const isPath = dice.chance(0.4);
        // The sum of two rolls is most often near 1, so the sun's path is densest in its middle.
        // It spreads from 30 units to each side at the horizon to 270 at the bottom.
        const x = isPath
          ? sunX + (dice.roll() + dice.roll() - 1) * (30 + share * 240)
          : dice.between(-MARGIN, width + MARGIN);
        const length = (4 + share * 44) * dice.between(0.4, 1.3);
        const isCrest = isPath || dice.chance(0.4);
        pen.fillStyle = clear(isCrest ? crest : trough, isPath ? 0.5 * (1 - share * 0.5) : 0.2);
        dab(pen, x, y, length, 0.5 + share * 2.4, 0);
      }
      if (isStreet) paveStreet(pen, scene, horizon);
      // Ends the clipping first, so the haze isn't cut off at the horizon.
      pen.restore();
      wash(
        pen,
        scene,
        fade(pen, horizon, horizon + 26, [
          [0, clear(light.haze, 0.75)],
          [1, clear(light.haze, 0)],
        ]),
      );
    },
    isStreet ? {} : { ripple: horizon },
  );
}

/** Turns the water into a wet road. */
function paveStreet(pen: Pen, scene: Scene, horizon: number): void {
  const { width, height, dice } = scene;
  const reach = height + MARGIN - horizon;
  // Fills a strip of road between two positions across it, where -1 and 1 are the sides. These lie
  // 46 units from the middle at the horizon and 620 at the bottom.
  const ray = (from: number, to: number, fill: string) => {
    pen.fillStyle = fill;
    pen.beginPath();
    pen.moveTo(width / 2 + from * 46, horizon);
    pen.lineTo(width / 2 + to * 46, horizon);
    pen.lineTo(width / 2 + to * 620, horizon + reach);
    pen.lineTo(width / 2 + from * 620, horizon + reach);
    pen.fill();
  };
  const paint = scene.tone("#d8d6dc", 0.8, 0.6);
  ray(-0.92, 0.92, clear(scene.tone("#2b2c3c", 0.8, 0.3), 0.42));
  for (const side of [-1, 1]) ray(side * 0.92, side * 0.96, clear(paint, 0.55));
  for (let dash = 0; dash < 8; dash++) {
    // Squaring makes dashes longer and further apart as they come closer: the first runs from 0.03
    // to about 0.033 of the way down, the last from about 0.80 to 0.90.
    const [near, far] = [0.03 + (dash / 8) ** 2, 0.03 + ((dash + 0.45) / 8) ** 2];
    pen.fillStyle = clear(paint, 0.6);
    pen.beginPath();
    // The first `lineTo` on an empty path only sets the starting point, so no `moveTo` is needed.
    for (const [side, at] of [
      [-1, near],
      [1, near],
      [1, far],
      [-1, far],
    ] as const)
      pen.lineTo(width / 2 + side * (1 + at * 12), horizon + at * reach);
    pen.fill();
  }
  for (let speck = 0; speck < 900; speck++) {
    // Here the power is below 1, so the specks gather towards the viewer instead.
    const share = dice.roll() ** 0.7;
    pen.fillStyle = clear(dice.chance(0.5) ? "#ffffff" : "#0c0c1c", 0.07);
    dab(
      pen,
      dice.between(-MARGIN, width + MARGIN),
      horizon + share * reach,
      2 + share * 12,
      0.7 + share * 2,
      0,
    );
  }
}
