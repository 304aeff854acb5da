/*
 * Holds the vegetation and sky steps that several places share: seasonal grass tones, a sky with
 * optional disc and clouds, and a row of trees standing on a given ground line.
 */
import type { Brief } from "../Brief";
import { Scene } from "../Scene";
import { type Line, drawPine, drawTree, leavesOf } from "../land";
import { paintClouds, paintDisc, paintSky } from "../sky";

const FRESH = ["#2c5a3f", "#4f8f4a", "#93bd58", "#d8e28c"] as const;

/**
 * Each season lists four tones from dark to light. Spring and blossom refer to the same array.
 */
export const GRASS = {
  spring: FRESH,
  blossom: FRESH,
  summer: ["#1f4a3c", "#357a48", "#6fa350", "#c0d074"],
  autumn: ["#5f4a2c", "#9a7434", "#d0a04a", "#f2d488"],
  winter: ["#8fa6bd", "#c4d3e0", "#e8eff5", "#ffffff"],
} as const;

const discOf = (scene: Scene): number =>
  ({ dawn: 52, day: 28, dusk: 62, night: 50 })[scene.light.hour];

export function sky(scene: Scene, horizon: number, cloudCount = 3): void {
  paintSky(scene, horizon);
  // At night the disc is painted whatever the weather; at other hours it needs a clear sky.
  if (scene.light.weather === "clear" || scene.light.hour === "night")
    paintDisc(scene, discOf(scene));
  // A count of 0 skips the clouds altogether.
  if (cloudCount)
    paintClouds(
      scene,
      0.06,
      horizon - scene.dice.between(90, 190),
      cloudCount,
      scene.dice.between(80, 150),
    );
}

export function trees(
  scene: Scene,
  season: Brief["season"],
  depth: number,
  line: Line,
  [from, to]: readonly [number, number],
  count: number,
  size: number,
): void {
  const { dice, width, height } = scene;
  const leaves = leavesOf(scene, season);
  scene.paint(
    depth,
    (pen) => {
      const places = Array.from({ length: count }, () => ({
        x: width * dice.between(from, to),
        high: Math.min(height, width * 1.3) * size * dice.between(0.65, 1),
      })).toSorted((a, b) => a.high - b.high);
      for (const { x, high } of places)
        if (season === "winter") drawPine(pen, scene, x, line(x) + 14, high, depth, true);
        else drawTree(pen, scene, x, line(x) + 14, high, depth, leaves);
    },
    { sway: height },
  );
}
