/*
 * Decides what a reference picture shows: a person whose look can be copied, a thing on a plain
 * background, or a view. The picture is reduced to a small square, its background is flood-filled,
 * and skin-coloured pixels are gathered into a possible face. If that face passes the tests, hair,
 * clothes and cut are sampled relative to its edges. Otherwise the share of background separates
 * things from views.
 */
import { createCanvas, type Image } from "@napi-rs/canvas";
import type { Dice } from "../../media/Dice";
import { hexOf, mix, type Rgb } from "./colour";
import { type HairCut, lookFor, type Look } from "./figures/person";

export type Reference =
  | { readonly kind: "person"; readonly look: Look }
  | { readonly kind: "thing"; readonly image: Image; readonly ground: Uint8Array }
  | { readonly kind: "view"; readonly image: Image };

/** Pictures are scaled to this width and height before they are examined. */
const SIDE = 96;
/**
 * Both limits are distances between RGB colours and are scaled where they are used: 30 * 1.6 = 48
 * for a plain edge, 34 * 0.45 = 15.3 for one step of the flood fill.
 */
const PLAIN = 30;
const CLOSE = 34;

interface Small {
  readonly at: (x: number, y: number) => Rgb;
  /** For each pixel, 1 if it belongs to the background, or else 0. */
  readonly ground: Uint8Array;
  readonly isPlain: boolean;
}

/** With `isFace`, the picture is always taken to show a person. */
export function readReference(image: Image, words: string, dice: Dice, isFace = false): Reference {
  const small = reduce(image);
  // Without a plain background or a word for a person, skin tones aren't searched for, so sand or
  // wood in a view can't turn into a face.
  const mayBePerson = isFace || small.isPlain || /人|女|男|她|他|写真|脸/.test(words);
  const look = mayBePerson && lookIn(small, words, dice, isFace);
  if (look) return { kind: "person", look };
  if (isFace) {
    // The fill may have swallowed a pale face, so the second try treats nothing as background. If
    // that fails too, the words alone decide the look.
    const whole = { ...small, ground: new Uint8Array(SIDE * SIDE) };
    return { kind: "person", look: lookIn(whole, words, dice, true) ?? lookFor(words, dice) };
  }
  // Above 0.93 too little is left to be a thing, and at 0.2 or below the background hardly
  // surrounds it.
  const share = small.ground.reduce((sum, each) => sum + each, 0) / small.ground.length;
  if (small.isPlain && share > 0.2 && share < 0.93)
    return { kind: "thing", image, ground: small.ground };
  return { kind: "view", image };
}

function reduce(image: Image): Small {
  const canvas = createCanvas(SIDE, SIDE);
  const pen = canvas.getContext("2d");
  // Transparent pixels thereby count as white. The picture is stretched into the square, so its
  // proportions aren't kept.
  pen.fillStyle = "#ffffff";
  pen.fillRect(0, 0, SIDE, SIDE);
  pen.drawImage(image, 0, 0, SIDE, SIDE);
  const { data } = pen.getImageData(0, 0, SIDE, SIDE);
  // Callers pass fractions and points outside the picture: `at(-3, 40.6)` reads column 0, row 41.
  const at = (x: number, y: number): Rgb => {
    const start =
      (Math.min(SIDE - 1, Math.max(0, Math.round(y))) * SIDE +
        Math.min(SIDE - 1, Math.max(0, Math.round(x)))) *
      4;
    return [data[start]!, data[start + 1]!, data[start + 2]!];
  };
  // Samples one pixel inside the border, and the sides only down to row 57, so that shoulders or a
  // table at the bottom don't spoil a plain background.
  const edge = Array.from({ length: SIDE }, (_, along) => [
    at(along, 1),
    at(1, along * 0.6),
    at(SIDE - 2, along * 0.6),
  ]).flat();
  const middle = medianOf(edge);
  // With 288 samples, at least 248 must lie within 48 of the median colour.
  const isPlain =
    edge.filter((colour) => distance(colour, middle) < PLAIN * 1.6).length > edge.length * 0.86;
  return { at, isPlain, ground: fillGround(at) };
}

/**
 * Finds the background: spreads from the upper and side edges to neighbouring pixels of nearly the same
 * colour.
 */
function fillGround(at: Small["at"]): Uint8Array {
  const ground = new Uint8Array(SIDE * SIDE);
  // Each entry carries the colour of the pixel that it was reached from. Comparing neighbours
  // instead of one fixed colour lets the fill follow a soft gradient and stop at a sharp edge.
  const open: [x: number, y: number, from: Rgb][] = [];
  for (let along = 0; along < SIDE; along++) {
    open.push([along, 0, at(along, 0)]);
    if (along < SIDE * 0.7)
      open.push([0, along, at(0, along)], [SIDE - 1, along, at(SIDE - 1, along)]);
  }
  while (open.length > 0) {
    const [x, y, from] = open.pop()!;
    // A pixel may be queued several times. It is marked only once accepted, so a refusal from one
    // neighbour doesn't rule out another.
    if (x < 0 || y < 0 || x >= SIDE || y >= SIDE || ground[y * SIDE + x]) continue;
    const own = at(x, y);
    if (distance(own, from) > CLOSE * 0.45) continue;
    ground[y * SIDE + x] = 1;
    open.push([x + 1, y, own], [x - 1, y, own], [x, y + 1, own], [x, y - 1, own]);
  }
  return ground;
}

/**
 * Returns undefined if there is too little skin or, unless a face is promised, if the skin doesn't
 * look like a face.
 */
function lookIn(
  { at, ground }: Small,
  words: string,
  dice: Dice,
  isFace: boolean,
): Look | undefined {
  const isGround = (x: number, y: number) =>
    ground[Math.round(Math.max(0, y)) * SIDE + Math.round(x)] === 1;
  const skin: [x: number, y: number][] = [];
  for (let y = SIDE * 0.15; y < SIDE * 0.75; y++)
    for (let x = SIDE * 0.25; x < SIDE * 0.75; x++)
      if (isSkin(at(x, y)) && !isGround(x, y)) skin.push([x, y]);
  // Of 9216 pixels, 415 must be skin, or only 93 if the picture is known to show a face.
  if (skin.length < SIDE * SIDE * (isFace ? 0.01 : 0.045)) return undefined;
  const middleX = median(skin.map(([x]) => x));
  const rows = skin.map(([, y]) => y).toSorted((a, b) => a - b);
  // Taking the 4th and 96th percentiles instead of the extremes keeps a few stray pixels from
  // stretching the face. `half` is trimmed in the same way.
  const [brow, chin] = [
    rows[Math.floor(rows.length * 0.04)]!,
    rows[Math.floor(rows.length * 0.96)]!,
  ];
  const columns = skin.map(([x]) => x).toSorted((a, b) => a - b);
  const half =
    (columns[Math.floor(columns.length * 0.95)]! - columns[Math.floor(columns.length * 0.05)]!) / 2;
  if (!isFace && !hasEyes(at, isGround, skin, { middleX, half, brow, chin })) return undefined;
  const colours = (points: readonly (readonly [number, number])[]) =>
    medianOf(points.map(([x, y]) => at(x, y)));

  // Collects what lies above the brow or beside the face and is neither background nor skin; its
  // median is the hair colour. If nothing is found, `median` returns 0 and the hair becomes black.
  const framing: (readonly [number, number])[] = [];
  for (let y = brow - (chin - brow) * 0.55; y < chin; y++)
    for (let x = middleX - half * 1.5; x < middleX + half * 1.5; x++)
      if ((y < brow - 1 || Math.abs(x - middleX) > half) && !isGround(x, y) && !isSkin(at(x, y)))
        framing.push([x, y]);
  const hair = colours(framing);
  // Samples the clothes near the bottom, in rows 89, 92 and 95, on both sides of the middle to
  // avoid the neck.
  const top = colours(
    [-1.2, -0.8, 0.8, 1.2].flatMap((out) =>
      [0.93, 0.96, 0.99].map((down) => [middleX + out * half, SIDE * down] as const),
    ),
  );
  const isHairAt = (down: number) =>
    [-1, 1].some((side) =>
      [1, 1.15, 1.3].some(
        (out) =>
          !isGround(middleX + side * half * out, chin + down) &&
          distance(at(middleX + side * half * out, chin + down), hair) < CLOSE,
      ),
    );
  // Hair colour about 12 rows below the chin means long hair; if it appears only about 2 rows
  // above the chin, a bob.
  const cut: HairCut = isHairAt(SIDE * 0.13) ? "long" : isHairAt(-SIDE * 0.02) ? "bob" : "short";
  const usual = lookFor(words, dice);
  // Starts from the look that the words suggest, then overrides what was measured.
  return {
    ...usual,
    skin: mix(hexOf(medianOf(skin.map(([x, y]) => at(x, y)))), "#f8d4ba", 0.6),
    hair: hexOf(hair),
    top: hexOf(top),
    cut: usual.dress === "robe" && cut === "short" ? "bun" : cut,
    glasses: false,
    beard: false,
  };
}

interface Oval {
  readonly middleX: number;
  readonly half: number;
  readonly brow: number;
  readonly chin: number;
}

/** Whether the skin is a filled oval that stands out from its surroundings, with a dark eye on either side. */
function hasEyes(
  at: Small["at"],
  isGround: (x: number, y: number) => boolean,
  skin: readonly (readonly [number, number])[],
  { middleX, half, brow, chin }: Oval,
): boolean {
  // A face from row 20 to 62 with `half` 15 gives 42 / 30 = 1.4, which passes.
  const tall = (chin - brow) / (2 * half);
  if (tall < 0.5 || tall > 2.1 || half < SIDE * 0.06) return false;
  const inside = skin.filter(
    ([x, y]) => Math.abs(x - middleX) <= half && y >= brow && y <= chin,
  ).length;
  // Skin must fill 55% of the box around the face, 693 of 1260 pixels in that example, which rules
  // out scattered patches.
  if (inside < 2 * half * (chin - brow) * 0.55) return false;
  const around = [1.6, 1.8].flatMap((out) =>
    [-1, 1].flatMap((side) =>
      [0.2, 0.5].map((down) => [middleX + side * out * half, brow + (chin - brow) * down] as const),
    ),
  );
  // Four or more skin-coloured points out of the eight beside the face suggest a larger skin-toned
  // surface.
  if (around.filter(([x, y]) => isSkin(at(x, y)) && !isGround(x, y)).length > around.length * 0.4)
    return false;
  const light = median(skin.map(([x, y]) => sum(at(x, y))));
  // Both halves need a spot darker than 66% of the median skin: with a median sum of 600, one
  // below 396.
  return [-1, 1].every((side) => {
    let darkest = light;
    for (let down = 0.15; down < 0.65; down += 0.05)
      for (let out = 0.2; out < 0.75; out += 0.06)
        darkest = Math.min(
          darkest,
          sum(at(middleX + side * out * half, brow + (chin - brow) * down)),
        );
    return darkest < light * 0.66;
  });
}

const sum = ([red, green, blue]: Rgb) => red + green + blue;

/**
 * Tests ratios between channels, so that light and shade matter less. [220, 170, 140] passes:
 * depth is 80 / 220 = 0.36 and the last ratio 50 / 80 = 0.63. Grey fails, as its depth is 0.
 */
function isSkin([red, green, blue]: Rgb): boolean {
  const depth = (red - blue) / Math.max(1, red);
  return (
    red > 95 &&
    red > green &&
    green > blue - 4 &&
    depth > 0.1 &&
    depth < 0.56 &&
    (red - green) / Math.max(1, red - blue) < 0.75
  );
}

const median = (values: readonly number[]): number =>
  values.toSorted((a, b) => a - b)[values.length >> 1] ?? 0;

/**
 * Takes each channel's median separately, so the result may be a colour that no pixel has.
 */
const medianOf = (colours: readonly Rgb[]): Rgb => [
  median(colours.map(([red]) => red)),
  median(colours.map(([, green]) => green)),
  median(colours.map(([, , blue]) => blue)),
];

const distance = (a: Rgb, b: Rgb): number => Math.hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);
