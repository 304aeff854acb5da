/*
 * Paints a bamboo grove in four rows from far to near, over a glowing background. Each row has its
 * stalks and leaves in one layer, then a strip of meadow slightly closer, with mist between them
 * in all but the nearest row. Stalks keep out of a middle gap that widens towards the camera,
 * which leaves a clearing for the figure at the returned spot.
 */
import type { Brief } from "../Brief";
import { MARGIN, Scene } from "../Scene";
import { dab, fade, glow } from "../brushes";
import { mix } from "../colour";
import { paintMeadow, paintMist } from "../land";
import type { Spot } from "../stage";
import { GRASS } from "./growth";

export function bamboo(scene: Scene, { season }: Brief): Spot {
  const { dice, height, width, light } = scene;
  const isWinter = season === "winter";
  const air = mix(scene.tone("#a9cf8a", 0.9, 0.9), light.haze, 0.35);
  scene.paint(0, (pen) => {
    pen.fillStyle = fade(pen, 0, height, [
      [0, mix(air, light.shade, 0.35)],
      [0.5, mix(air, "#ffffff", light.hour === "night" ? 0 : 0.55)],
      [1, air],
    ]);
    pen.fillRect(-MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN);
    glow(pen, width / 2, height * 0.42, height * 0.5, light.sun, 0.7);
  });
  for (const [index, depth] of [0.14, 0.3, 0.48, 0.68].entries()) {
    // The lists for foot, thickness, gap and count are read with the same index, so a new depth
    // needs an entry in each.
    const foot = height * [0.66, 0.7, 0.76, 0.86][index]!;
    const thick = [5, 9, 15, 27][index]!;
    const gap = [0.04, 0.1, 0.18, 0.3][index]!;
    scene.paint(
      depth,
      (pen) => {
        const count = [60, 34, 20, 9][index]!;
        for (let stalk = 0; stalk < count; stalk++) {
          // The distance from the middle, as a share of the width. In the nearest row it is at
          // least 0.3, so the stalks stay in the outer fifths or just outside the picture.
          const out = gap + dice.roll() * (0.56 - gap);
          const x = width * (0.5 + (dice.chance(0.5) ? out : -out));
          // Tops lean towards the middle: 500 to the right gives -30, give or take 16.
          const lean = (x - width / 2) * -0.06 + dice.between(-16, 16);
          // Each call picks a green anew, so the three tones of a stalk may come from different
          // ones.
          const tone = (lit: number) =>
            scene.tone(dice.pick(["#5f9a4f", "#6fab55", "#8dbb5c"]), depth, lit);
          const [dark, mid, bright] = [tone(0), tone(0.5), tone(1)];
          const joint = thick * dice.between(6, 8);
          // Builds the stalk joint by joint from the foot up past the top margin. The shift is 0
          // at the foot and reaches the full lean at the top of the picture.
          for (let y = foot; y > -MARGIN - joint; y -= joint) {
            const shift = lean * (1 - y / foot);
            const skin = pen.createLinearGradient(
              x + shift - thick / 2,
              0,
              x + shift + thick / 2,
              0,
            );
            for (const [at, colour] of [
              [0, dark],
              [0.35, bright],
              [0.6, mid],
              [1, dark],
            ] as const)
              skin.addColorStop(at, colour);
            pen.fillStyle = skin;
            // Ends short of the joint above, which leaves room for the wider bright ring.
            pen.fillRect(x + shift - thick / 2, y - joint + 2, thick, joint - 2.5);
            pen.fillStyle = bright;
            pen.fillRect(
              x + shift - thick * 0.56,
              y - joint,
              thick * 1.12,
              Math.max(1.4, thick * 0.12),
            );
          }
        }
        const leaf = 9 + depth * 34;
        for (let spray = 0; spray < 420 * (1.1 - depth); spray++) {
          const x = dice.between(-MARGIN, width + MARGIN);
          // The power crowds leaves towards the top. They hang to at most 34% of the height in the
          // middle and 59% at the sides, so the foliage forms an arch.
          const y = height * dice.roll() ** 1.8 * (0.34 + 0.5 * Math.abs(x / width - 0.5));
          for (let blade = 0; blade < 5; blade++) {
            // In winter two of the five blades carry snow.
            pen.fillStyle = scene.tone(
              isWinter && blade > 2 ? "#f4f8fb" : dice.pick(["#3f7f45", "#6fae52", "#a6cc62"]),
              depth,
              dice.between(0.1, 1),
            );
            // Between 0 and π the sine is positive, so blades point downwards.
            const angle = dice.between(0.2, 2.9);
            dab(
              pen,
              x + Math.cos(angle) * leaf * 0.8,
              y + Math.sin(angle) * leaf * 0.8,
              leaf,
              leaf * 0.13,
              angle,
            );
          }
        }
      },
      { sway: foot },
    );
    if (index < 3) paintMist(scene, depth + 0.02, foot, 120, 0.6);
    const start = dice.between(0, 9);
    paintMeadow(
      scene,
      depth + 0.03,
      (x) => foot + 12 * Math.sin(x / 150 + start) - 30 * depth * Math.abs(x / width - 0.5),
      GRASS[season],
    );
  }
  return { foot: scene.low(0.93), depth: 0.8, ground: "land", grass: GRASS[season] };
}
