/*
 * Paints a lake between two mountain ranges and a near shore, then returns a standing spot on the
 * shore and a second one on the water. The shore is a single curve used by both the trees and the
 * meadow, so the two stay aligned. Lotus plants are added when the brief's words mention them.
 */
import type { Brief } from "../Brief";
import { Scene } from "../Scene";
import { dab, fade } from "../brushes";
import { type Line, paintMeadow, paintMountains } from "../land";
import type { Spot } from "../stage";
import { paintWater } from "../water";
import { GRASS, sky, trees } from "./growth";

export function lake(scene: Scene, { season, words }: Brief): Spot {
  const { dice, height, width } = scene;
  const horizon = height * dice.between(0.5, 0.6);
  sky(scene, horizon);
  const isWinter = season === "winter";
  paintMountains(scene, {
    depth: 0.12,
    foot: horizon + 8,
    rise: height * dice.between(0.2, 0.3),
    colour: "#6d84a8",
    roughness: 0.9,
    snow: isWinter || dice.chance(0.5),
  });
  // This nearer range rises at most 0.17 of the height, while the one behind rises at least 0.2,
  // so the far peaks can show above it.
  paintMountains(scene, {
    depth: 0.26,
    foot: horizon + 8,
    rise: height * dice.between(0.1, 0.17),
    colour: isWinter ? "#93a8b8" : "#4f7a70",
    roughness: dice.between(0.1, 0.6),
    snow: isWinter,
  });
  paintWater(scene, horizon, "#2f7f95");
  if (/荷|莲/.test(words)) paintLotus(scene, horizon);
  const side = dice.chance(0.5) ? 1 : -1;
  // The phase is drawn once, outside the curve, so the same x gives the same y whenever the shore
  // is evaluated.
  const start = dice.between(0, 9);
  const shore: Line = (x) =>
    scene.low(0.87) - side * (x / width - 0.5) * height * 0.09 + 12 * Math.sin(x / 130 + start);
  // The shore is higher on the side that the sign picks, by 0.045 of the height at the edge, and
  // the trees stand on that side.
  trees(scene, season, 0.62, shore, side > 0 ? [0.72, 1.06] : [-0.06, 0.28], 3, 0.46);
  paintMeadow(
    scene,
    0.75,
    shore,
    GRASS[season],
    isWinter ? undefined : ["#ffffff", "#ffd9e0", "#ffe08a"],
  );
  return {
    foot: scene.low(0.925),
    depth: 0.8,
    ground: "land",
    grass: GRASS[season],
    water: { foot: horizon + (scene.low(0.87) - horizon) * 0.55, depth: 0.55 },
  };
}

function paintLotus(scene: Scene, horizon: number): void {
  const { dice, width, height } = scene;
  const plants = Array.from({ length: 60 }, () => ({
    x: dice.between(-40, width + 40),
    share: 0.12 + 0.88 * dice.roll(),
  })).toSorted((a, b) => a.share - b.share);
  scene.paint(
    0.56,
    (pen) => {
      for (const { x, share } of plants) {
        const y = horizon + share * height * 0.32;
        // One share drives both position and size: 0.5 puts the leaf 0.16 of the height below the
        // horizon with a size of 41.
        const size = 10 + share * 62;
        pen.fillStyle = fade(pen, y - size * 0.3, y + size * 0.3, [
          [0, scene.tone("#8cc48a", 0.7, 1)],
          [1, scene.tone("#2f6a50", 0.7, 0.2)],
        ]);
        dab(pen, x, y, size, size * 0.3, 0);
        // Roughly 45% of the leaves go on to get a stem and a flower.
        if (!dice.chance(0.45)) continue;
        const stem = size * dice.between(0.6, 1.3);
        pen.strokeStyle = scene.tone("#4a8a58", 0.7, 0.5);
        pen.lineWidth = size * 0.05;
        pen.beginPath();
        pen.moveTo(x, y);
        pen.lineTo(x + size * 0.1, y - stem);
        pen.stroke();
        // Outer petals come first and the upright centre one last, so it lies on top. Odd
        // positions are pink and even ones pale; the outermost lean about 1 radian and are the
        // dimmest.
        for (const petal of [-3, 3, -2, 2, -1, 1, 0]) {
          pen.fillStyle = scene.tone(
            petal % 2 ? "#f6a8bc" : "#ffdbe2",
            0.75,
            0.95 - Math.abs(petal) * 0.12,
          );
          const lean = petal * 0.34;
          dab(
            pen,
            x + size * 0.1 + Math.sin(lean) * size * 0.2,
            y - stem - Math.cos(lean) * size * 0.17,
            size * 0.1,
            size * 0.27,
            lean,
          );
        }
      }
    },
    { bob: [width / 2, horizon] },
  );
}
