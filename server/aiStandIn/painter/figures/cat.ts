/*
 * Models a sitting cat out of blended balls and rods. The coat comes first, from a colour word in
 * the text or else from the dice, because the two position-dependent materials for body and face
 * are built from it. The shapes then go into one sculpture in turn: body, legs, head, mirrored
 * ears and eyes, and lastly the tail. Low y is the ground and positive z is the side the face is
 * on.
 */
import type { Dice } from "../../../media/Dice";
import { mixRgb, type Rgb, rgbOf, soft } from "../colour";
import { type Material, Sculpture } from "../Sculpture";
import { ball, rod } from "../solids";

const COATS = [
  { fur: "#e8934a", marks: "#b9602a", belly: "#fbe6cf", eye: "#5f9a57" },
  { fur: "#4a4650", marks: "#38343e", belly: "#5c5864", eye: "#e7b93f" },
  { fur: "#f6efe6", marks: "#e3d4c4", belly: "#ffffff", eye: "#4f9ac4" },
  { fur: "#9aa0ab", marks: "#6d7480", belly: "#eceef1", eye: "#c99a3a" },
  { fur: "#f3e3cf", marks: "#6e5146", belly: "#fff8ee", eye: "#4d8fc0" },
] as const;

/**
 * The numbers are positions in COATS, so reordering that list means changing them too. The first
 * matching row wins: 黑白 gives coat 1, not 2. Coat 4 has no word and comes only from the dice.
 */
const COLOURS: readonly (readonly [words: RegExp, coat: number])[] = [
  [/橘|黄|金/, 0],
  [/黑/, 1],
  [/白/, 2],
  [/灰|蓝/, 3],
];

export function cat(dice: Dice, words = ""): Sculpture {
  const named = COLOURS.find(([colour]) => colour.test(words))?.[1];
  // Compares with undefined because 0 is a valid index; a plain truth test would send 橘 to the
  // dice. A named coat spends no dice draw.
  const coat = named === undefined ? dice.pick(COATS) : COATS[named]!;
  const [fur, marks, belly] = [coat.fur, coat.marks, coat.belly].map(rgbOf) as [Rgb, Rgb, Rgb];
  const striped: Material = {
    colour(x, y, z) {
      const stripe =
        soft(0.35, 0.6, Math.sin(y * 0.3 + Math.abs(x) * 0.1 + Math.sin(z * 0.12) * 1.4)) *
        soft(34, 20, z);
      const bib = soft(1.08, 0.9, Math.hypot(x / 26, (y - 66) / 44)) * soft(8, 20, z);
      // The belly colour is mixed in last, so the bib covers stripes that run into it.
      return mixRgb(mixRgb(fur, marks, stripe), belly, bib);
    },
  };
  const face: Material = {
    colour(x, y, z) {
      const muzzle = soft(25, 20, Math.hypot(x, (y - 122) * 1.2)) * soft(24, 34, z);
      const stripe =
        soft(0.55, 0.85, Math.cos(x * 0.3)) *
        soft(156, 164, y) *
        soft(-12, 0, z) *
        soft(22, 17, Math.abs(x));
      return mixRgb(mixRgb(fur, marks, stripe), belly, muzzle);
    },
  };
  const sculpture = new Sculpture()
    .add(striped, ball([0, 42, -8], [47, 46, 42]))
    .add(striped, ball([0, 78, 4], [36, 46, 32]), 22)
    .add(striped, ball([-36, 22, 10], [20, 24, 30]), 10)
    .add(striped, ball([36, 22, 10], [20, 24, 30]), 10)
    .add(coat.belly, rod([-13, 60, 26], [-14, 8, 38], 12, 11), 10)
    .add(coat.belly, rod([13, 60, 26], [14, 8, 38], 12, 11), 10)
    .add(face, ball([0, 140, 12], [50, 41, 40]), 12)
    .add(face, ball([-27, 127, 22], [21, 17, 18]), 14)
    .add(face, ball([27, 127, 22], [21, 17, 18]), 14)
    .add(coat.belly, ball([-7.5, 122, 46], [11, 9, 9]), 6)
    .add(coat.belly, ball([7.5, 122, 46], [11, 9, 9]), 6)
    .add({ colour: "#e58a86", gloss: 0.6 }, ball([0, 128.5, 55], [5, 3.4, 4]), 1);
  for (const side of [-1, 1])
    sculpture
      .add(face, rod([side * 30, 164, 6], [side * 39, 192, 4], 17, 3), 8)
      .add("#e9a9a2", rod([side * 30, 166, 15], [side * 37, 185, 11], 9, 2), 3)
      .add({ colour: coat.eye, gloss: 1 }, ball([side * 20, 142, 42.5], [10.5, 11.5, 8]))
      .add({ colour: "#1c1a22", gloss: 1 }, ball([side * 20, 142, 45.5], [7.6, 9.6, 6.4]))
      .add({ colour: "#ffffff", glow: 1 }, ball([side * 20 + 3, 146.5, 51], 2.5));
  // Lays the tail around the front as nine rods. Neighbours share an end point, so there are no
  // gaps. The angle runs from 0.4 to 2.2 radians, taking x from about 57 to -36, and the last two
  // rods wear the marking colour.
  for (let along = 0; along < 9; along++) {
    const [from, to] = [along, along + 1].map((step) => {
      const angle = 0.4 + step * 0.2;
      return [Math.cos(angle) * 62, 11, Math.sin(angle) * 50 - 6] as const;
    });
    sculpture.add(along > 6 ? coat.marks : coat.fur, rod(from!, to!, 10.5, 10), 6);
  }
  return sculpture;
}
