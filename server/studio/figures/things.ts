/*
 * Models small objects as sculptures put together from simple solids, each with a colour that is
 * fixed or computed from the position. Sizes are in the sculpture's own units, with y pointing up
 * from the base. Random choices come from the given dice, so the order of the draws matters for a
 * repeatable result.
 */
import type { Dice } from "../../media/Dice";
import { mixRgb, rgbOf, soft } from "../colour";
import { Sculpture } from "../Sculpture";
import { ball, drum, ring, rod, type Solid, turned } from "../solids";

/** A vase of flowers, about 230 units high. */
export function vase(dice: Dice, words = ""): Sculpture {
  const glaze = dice.pick(["#f4efe4", "#5f8fa8", "#d98a6a", "#3f5f6a"]);
  const petals = /玫瑰|红/.test(words)
    ? ["#c93a44", "#e8656a"]
    : /黄|向日葵/.test(words)
      ? ["#f2b83a", "#ffdc70"]
      : dice.pick([
          ["#ee8fa0", "#ffd3d6"],
          ["#f2a24a", "#ffd9a0"],
          ["#b58ad0", "#e2c9f0"],
          ["#d9483b", "#ff9a7a"],
        ]);
  const sculpture = new Sculpture()
    .add({ colour: glaze, gloss: 0.8 }, ball([0, 40, 0], [38, 40, 38]))
    .add({ colour: glaze, gloss: 0.8 }, drum([0, 82, 0], 15, 18, 3, 20), 16)
    .add({ colour: glaze, gloss: 0.5 }, ring([0, 99, 0], 18, 3), 3);
  for (let stem = 0; stem < 7; stem++) {
    // Steps of 2.4 radians, about 137 degrees, keep neighbouring stems apart.
    const turn = stem * 2.4 + 0.4;
    // The first stem stands upright in the middle; the others lean out by 41, 56 or 26 units. The
    // further out, the lower the flower: stem 1 ends at 190 - 32.8 + 14 = 171.2.
    const out = stem ? 26 + (stem % 3) * 15 : 0;
    const tip = [
      Math.sin(turn) * out,
      190 - out * 0.8 + (stem % 2) * 14,
      Math.cos(turn) * out * 0.7,
    ] as const;
    sculpture.add("#5f8f4f", rod([0, 92, 0], tip, 2.6));
    for (let petal = 0; petal < 6; petal++) {
      // Six steps of 1.047, a sixth of a turn, close the circle.
      const angle = petal * 1.047;
      const at = [
        tip[0] + Math.cos(angle) * 10,
        tip[1] + 8,
        tip[2] + Math.sin(angle) * 10,
      ] as const;
      sculpture.add(petals[petal % 2]!, ball(at, [10, 16, 10]), 3);
    }
    if (stem % 2)
      sculpture.add(
        "#76a85c",
        turned(ball([tip[0] * 0.8, 128, tip[2]], [7, 24, 4]), [tip[0] * 0.8, 128, tip[2]], {
          roll: stem % 3 ? 0.6 : -0.6,
        }),
        2,
      );
  }
  return sculpture;
}

/** A teapot and two cups on a tray, about 110 units high. */
export function teapot(dice: Dice): Sculpture {
  const glaze = { colour: dice.pick(["#f3ede0", "#6f9a88", "#8a5a48", "#4f6f92"]), gloss: 0.9 };
  const [wood, dark] = [rgbOf("#a8713f"), rgbOf("#7c4f2c")];
  const tea = { colour: "#c98a3a", gloss: 1 };
  const cup = (x: number, z: number) => (sculpture: Sculpture) =>
    sculpture.add(glaze, drum([x, 24, z], 14, 13, 3, 22)).add(tea, drum([x, 36, z], 18.5, 1.8));
  const sculpture = new Sculpture()
    .add(
      {
        // The outer sine makes stripes along x, about 12.6 units apart in z, and the inner one
        // bends them like grain.
        colour: (x, _y, z) =>
          mixRgb(wood, dark, soft(0.2, 0.9, Math.sin(z * 0.5 + Math.sin(x * 0.03) * 3))),
      },
      drum([10, 5, 6], 122, 5, 2),
    )
    .add(glaze, ball([-28, 50, -12], [46, 38, 46]))
    .add(glaze, rod([10, 44, -12], [42, 78, -12], 10, 5), 8)
    .add(glaze, drum([-28, 86, -12], 24, 4, 2), 3)
    .add(glaze, ball([-28, 97, -12], 7), 3)
    .add(glaze, turned(ring([-74, 54, -12], 22, 4.5), [-74, 54, -12], { pitch: Math.PI / 2 }), 4);
  cup(46, 44)(sculpture);
  cup(84, 6)(sculpture);
  return sculpture;
}

/** A paper lantern that flies, about 60 units high. */
export function skyLantern(): Sculpture {
  const [low, high] = [rgbOf("#fff0b0"), rgbOf("#f2793a")];
  const paper: Solid = drum([0, 30, 0], 17, 28, 8, 25);
  // Pale at the bottom and orange at the top, blended by height between 4 and 58.
  return new Sculpture().add(
    { colour: (_x, y) => mixRgb(low, high, soft(4, 58, y)), glow: 1 },
    paper,
  );
}
