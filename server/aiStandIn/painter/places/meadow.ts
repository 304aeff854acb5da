/*
 * Paints three rolling ridges of grass or flowers in front of a mountain range. The brief's words
 * choose the palette, and that palette colours the ridges and is also returned with the standing
 * spot, so whatever uses the spot gets matching grass.
 */
import type { Brief } from "../Brief";
import { Scene } from "../Scene";
import { mix } from "../colour";
import { type Line, paintMeadow, paintMountains } from "../land";
import type { Spot } from "../stage";
import { GRASS, sky, trees } from "./growth";

/**
 * The first matching entry wins, so words that mention both purple and roses get the purple set.
 * Each set needs three colours, because they are read by position below.
 */
const FLOWERS: readonly (readonly [RegExp, readonly string[]])[] = [
  [/薰衣草|紫/, ["#8a63c0", "#a884da", "#cdb2ee"]],
  [/油菜|向日葵|黄花/, ["#f0c232", "#f8dc5c", "#fff0a0"]],
  [/玫瑰|红花|罂粟/, ["#d63a3a", "#ee6a55", "#ffa08a"]],
  [/郁金香|粉/, ["#ee8fa8", "#f8bccb", "#fff0f2"]],
];

export function meadow(scene: Scene, { season, words }: Brief): Spot {
  const { dice, height } = scene;
  const horizon = height * dice.between(0.5, 0.6);
  sky(scene, horizon, 4);
  paintMountains(scene, {
    depth: 0.16,
    foot: horizon + 30,
    rise: height * 0.2,
    colour: "#6d84a8",
    roughness: 0.6,
    snow: season === "winter",
  });
  const flowers = FLOWERS.find(([named]) => named.test(words))?.[1];
  // A general mention of flowers also makes a field, but without a palette of its own: the ground
  // keeps the season's grass and the blossoms are mixed. This holds in winter too.
  const isField = flowers !== undefined || /花/.test(words);
  // Three flower colours are stretched to the four tones that the grass palettes have, by mixing
  // the first one with dark greens for the two lower tones.
  const colours = flowers
    ? [
        mix(flowers[0]!, "#20402c", 0.62),
        mix(flowers[0]!, "#3f6a3c", 0.3),
        flowers[1]!,
        flowers[2]!,
      ]
    : GRASS[season];
  for (const [index, depth] of [0.32, 0.5, 0.78].entries()) {
    const start = dice.between(0, 99);
    // Ridges start 0, 7% and 17% of the height below the horizon, so the steps widen towards the
    // viewer.
    const level = horizon + [0, 0.07, 0.17][index]! * height;
    const line: Line = (x) =>
      level +
      (40 + index * 14) * Math.sin(x / (330 - index * 40) + start) * 0.6 +
      8 * Math.sin(x / 70 + start);
    // The front ridge gets no trees. The two behind it get 4 of size 0.12 and 3 of size 0.27.
    if (index < 2) trees(scene, season, depth, line, [-0.05, 1.05], 4 - index, 0.12 + index * 0.15);
    paintMeadow(
      scene,
      depth,
      line,
      colours,
      isField
        ? (flowers ?? ["#ffffff", "#f6a5b5", "#ffd86a", "#b79be0"])
        : season === "winter"
          ? undefined
          : ["#ffffff", "#ffe08a"],
    );
  }
  return { foot: scene.low(0.9), depth: 0.82, ground: "land", grass: colours };
}
