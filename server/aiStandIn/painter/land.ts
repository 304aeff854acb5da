/*
 * Paints the natural parts of a landscape: mountains, mist, trees and meadows. The `paint`
 * functions add a layer to the scene at a given depth, while the `draw` functions use a pen that
 * the caller already has. Ground is described by a Line, which gives the y for an x:
 * `paintMountains` returns its ridge as one and `paintMeadow` follows one. Tones depend on depth
 * and light through `scene.tone`, and all of them draw on the scene's shared dice, so adding or
 * moving a call changes what is painted after it.
 */
import { dab, fade, foliage, shades, texture, wash } from "./brushes";
import { clear, mix, rgbOf } from "./colour";
import { MARGIN, type Pen, type Scene } from "./Scene";

export type Line = (x: number) => number;

/** Fills everything below a line. */
export function below(pen: Pen, scene: Scene, line: Line, step = 4): void {
  const { width, height } = scene;
  pen.beginPath();
  pen.moveTo(-MARGIN, height + MARGIN);
  // Goes up to one step past the right margin, since the width need not be a multiple of the step
  // and a gap would show at the edge.
  for (let x = -MARGIN; x <= width + MARGIN + step; x += step) pen.lineTo(x, line(x));
  pen.lineTo(width + MARGIN + step, height + MARGIN);
  pen.closePath();
  pen.fill();
}

export interface Range {
  readonly depth: number;
  readonly foot: number;
  readonly rise: number;
  readonly colour: string;
  /** 0 for soft hills, 1 for crags. */
  readonly roughness: number;
  readonly snow?: boolean;
}

export function paintMountains(scene: Scene, range: Range): Line {
  const { noise, dice, light, width } = scene;
  const { depth, foot, rise, colour, roughness, snow } = range;
  const start = dice.between(0, 200);
  const breadth = rise * (2.2 - roughness * 0.7);
  const ridge: Line = (x) => {
    const at = start + x / breadth;
    const smooth = noise.layered(at, 3, 2);
    // Folding the noise around 0.5 turns its smooth middle into sharp peaks: 0.5 gives 1, while 0
    // and 1 give -0.9.
    const crags = 1 - Math.abs(2 * noise.layered(at * 1.3, 8, 5) - 1) * 1.9;
    const share = smooth * (1 - roughness) + (smooth * 0.45 + crags * 0.55) * roughness;
    // Shares below about 0.25 are flattened to a low line that stays 0.02 of the rise above the
    // foot. A share of 1 gives 1.15 times the rise, which is why `top` below allows 1.25.
    return foot - rise * Math.max(0.02, share * 1.5 - 0.35);
  };
  // Has the opposite sign to `side` in drawTree and drawPine. Here it is multiplied with slopes,
  // so that a flank facing the light gets a negative `own` and becomes brighter.
  const side = light.from.x < 0.5 ? 1 : -1;
  const rock = [0, 0.5, 1].map((lit) => rgbOf(scene.tone(colour, depth, lit)));
  const cap = [0, 0.5, 1].map((lit) => rgbOf(scene.tone("#f8fafc", depth, lit)));
  const top = foot - rise * 1.25;
  scene.paint(depth, (pen) => {
    pen.fillStyle = scene.tone(colour, depth, 0.3);
    below(pen, scene, ridge, 2);
    pen.save();
    // The texture fills a whole rectangle; this mode lets it show only where the silhouette has
    // just been painted. Without it, the sky above the ridge would be covered as well.
    pen.globalCompositeOperation = "source-atop";
    const region = { x: -MARGIN, y: top, width: width + 2 * MARGIN, height: rise * 1.3 };
    const rockAt = (x: number, y: number) =>
      Math.abs(2 * noise.layered(x / (rise * 0.42) + start + 40, y / (rise * 0.75), 4) - 1);
    texture(pen, region, 0.55, (x, y, out, at) => {
      const under = y - ridge(x);
      // Lets the smaller ridges run down the mountain at a slant.
      const slant = x + under * 0.35 * side;
      // Compares the rock 5 pixels to either side, which lights one flank of a small ridge and
      // darkens the other. Roughness decides how much this counts: a quarter for soft hills, in
      // full for crags.
      const slope = (rockAt(slant + 5, y) - rockAt(slant - 5, y)) * 9 * side;
      const own = ((ridge(x + 14) - ridge(x - 14)) / 28) * side;
      const lit = Math.min(
        1,
        Math.max(0, 0.48 - own * 0.5 * (0.5 + roughness) + slope * (0.25 + roughness * 0.75)),
      );
      // Snow reaches down from the ridge by a ragged 0.28 to 0.58 of the rise, and by a fifth of
      // that on low ground. With a rise of 200 and noise of 0.5, that is 86 pixels high up and
      // about 17 near the foot.
      const isCapped =
        snow &&
        under <
          rise *
            (0.28 + 0.3 * noise.at(x / 30 + start, y / 60)) *
            (y < foot - rise * 0.35 ? 1 : 0.2);
      const [dark, mid, bright] = isCapped ? cap : rock;
      // Blends in two halves through the middle tone: a `lit` of 0.75 lies midway between mid and
      // bright.
      const [from, to, share] = lit < 0.5 ? [dark!, mid!, lit * 2] : [mid!, bright!, lit * 2 - 1];
      for (let channel = 0; channel < 3; channel++)
        out[at + channel] = from[channel]! + (to[channel]! - from[channel]!) * share;
      out[at + 3] = 255;
    });
    pen.restore();
    // Haze thickens towards the foot, up to 0.92, and hides where the mountain ends. It comes
    // after `restore`, so it is no longer confined to the rock.
    const mist = mix(light.haze, light.sky[3]!, 0.35);
    wash(
      pen,
      scene,
      fade(pen, foot - rise * 0.95, foot, [
        [0, clear(mist, 0)],
        [0.6, clear(mist, 0.35)],
        [1, clear(mist, 0.92)],
      ]),
    );
  });
  return ridge;
}

export function paintMist(
  scene: Scene,
  depth: number,
  y: number,
  thickness: number,
  strength = 0.8,
): void {
  const { light, noise, width, dice } = scene;
  const colour = rgbOf(mix(light.haze, light.sky[3]!, 0.5));
  const start = dice.between(0, 90);
  scene.paint(
    depth,
    (pen) =>
      texture(
        pen,
        { x: -MARGIN, y: y - thickness, width: width + 2 * MARGIN, height: thickness * 2 },
        0.15,
        (x, atY, out, at) => {
          // 0 on the middle line and 1 at the upper and lower borders, where the mist vanishes.
          // Halfway out, with full cover and a strength of 0.8, alpha is 255 * 0.8 * 0.65, about
          // 132. Noise below 0.13 leaves clear gaps.
          const off = Math.abs(atY - y) / thickness;
          const cover = noise.layered(x / 300 + start, atY / 70, 4) * 1.5 - 0.2;
          [out[at], out[at + 1], out[at + 2]] = colour;
          out[at + 3] =
            255 * strength * Math.max(0, 1 - off ** 1.5) * Math.max(0, Math.min(1, cover));
        },
      ),
    { drift: 4 },
  );
}

export type Season = "spring" | "blossom" | "summer" | "autumn" | "winter";

const BLOSSOM = ["#b0637f", "#e08ea6", "#f7bccb", "#ffe6ea"];

/**
 * The palettes run from dark to light, and `drawTree` relies on that: it gives later shades more
 * light.
 */
const LEAVES: Record<Season, readonly (readonly string[])[]> = {
  spring: [["#5d7f3f", "#8eb356", "#bcd675", "#e4efa4"], BLOSSOM],
  blossom: [BLOSSOM],
  summer: [
    ["#1f4f3a", "#35754a", "#63a05a", "#a8cf77"],
    ["#22563f", "#2f7d62", "#5aa982", "#a4d8a8"],
  ],
  autumn: [
    ["#8a3a22", "#cc6428", "#ef9a3c", "#ffd277"],
    ["#8d2c2a", "#c6453a", "#e97854", "#ffb787"],
    ["#94631c", "#d59a2b", "#f4c64e", "#fff0a0"],
  ],
  winter: [
    ["#4c5f6e", "#8da3b4", "#cfdce6", "#ffffff"],
    ["#2e4a50", "#5d7c80", "#b8cdd2", "#fdffff"],
  ],
};

/**
 * Rolls the dice at each call, so trees that should match must share one result.
 */
export const leavesOf = (scene: Scene, season: Season): readonly string[] =>
  scene.dice.pick(LEAVES[season]);

export function drawTree(
  pen: Pen,
  scene: Scene,
  x: number,
  foot: number,
  height: number,
  depth: number,
  leaves: readonly string[],
): void {
  const { dice, light } = scene;
  const side = light.from.x < 0.5 ? -1 : 1;
  const lean = dice.between(-0.12, 0.12) * height;
  const [forkX, forkY] = [x + lean * 0.5, foot - height * dice.between(0.3, 0.4)];
  const spread = dice.between(0.26, 0.36);
  // Spreads 15 clumps around a flattened ring that follows the lean of the trunk. They are sorted
  // from the top down, which the choice of branches below depends on.
  const masses = Array.from({ length: 15 }, (_, index) => {
    const angle = (index / 15) * Math.PI * 2 + dice.between(-0.4, 0.4);
    const reach = dice.between(0.35, 1) * height;
    return {
      x: x + lean + Math.cos(angle) * reach * spread,
      y: foot - height * 0.64 + Math.sin(angle) * reach * 0.21,
      radius: height * dice.between(0.075, 0.16),
    };
  }).toSorted((a, b) => a.y - b.y);

  // Draws a limb that narrows from half-width `from` to half-width `to`. Both edges bend alike,
  // and the gradient runs from the shaded side to the lit one.
  const limb = (
    fromX: number,
    fromY: number,
    toX: number,
    toY: number,
    from: number,
    to: number,
  ) => {
    pen.beginPath();
    const bend = (toX - fromX) * 0.25;
    pen.moveTo(fromX - from, fromY);
    pen.quadraticCurveTo(fromX + bend - from * 0.7, (fromY + toY) / 2, toX - to, toY);
    pen.lineTo(toX + to, toY);
    pen.quadraticCurveTo(fromX + bend + from * 0.7, (fromY + toY) / 2, fromX + from, fromY);
    const bark = pen.createLinearGradient(fromX - from * side, 0, fromX + from * side, 0);
    bark.addColorStop(0, scene.tone("#3f2f2e", depth, 0));
    bark.addColorStop(1, scene.tone("#9a7560", depth, 0.8));
    pen.fillStyle = bark;
    pen.fill();
  };
  limb(x, foot, forkX, forkY, height * 0.034, height * 0.021);
  // Leaves out the three highest clumps and takes every second of the other 12, which makes six
  // branches. They start slightly below the fork, so that they overlap the trunk. The foliage is
  // painted last and covers their ends.
  for (const mass of masses.slice(3).filter((_, index) => index % 2 === 0))
    limb(forkX, forkY + height * 0.02, mass.x, mass.y, height * 0.014, height * 0.004);
  const colours = shades(leaves, 9).map((colour, index) =>
    scene.tone(colour, depth, 0.1 + index / 9),
  );
  foliage(pen, dice, masses, { colours, size: Math.max(1.5, height * 0.012), side });
}

export function drawPine(
  pen: Pen,
  scene: Scene,
  x: number,
  foot: number,
  height: number,
  depth: number,
  hasSnow: boolean,
): void {
  const { dice, light } = scene;
  const side = light.from.x < 0.5 ? -1 : 1;
  pen.strokeStyle = scene.tone("#3c2c28", depth, 0.2);
  pen.lineWidth = height * 0.03;
  pen.beginPath();
  pen.moveTo(x, foot);
  pen.lineTo(x, foot - height * 0.4);
  pen.stroke();
  const tiers = 11;
  // Works from the bottom up, so higher tiers overlap the ones beneath. The reach shrinks from
  // about 0.26 of the height to 0.045, and the small constant keeps the top from ending in
  // nothing.
  for (let tier = 0; tier < tiers; tier++) {
    const share = tier / tiers;
    const y = foot - height * (0.14 + 0.8 * share);
    const reach = height * 0.25 * (1 - share) ** 0.85 + height * 0.012;
    for (let layer = 0; layer < 3; layer++) {
      // Snow replaces the two upper layers only; the dark green one stays visible beneath.
      const green = hasSnow && layer > 0 ? "#f2f7fb" : ["#173a36", "#2b5f4c", "#5b9468"][layer]!;
      pen.fillStyle = scene.tone(green, depth, layer * 0.45);
      for (let needle = -6; needle <= 6; needle++) {
        // Keeps the brighter layers to the lit side. With light from the left, `side` is -1: layer
        // 1 keeps needles -6 to 0 and layer 2 keeps -6 to -2.
        if (layer && needle * side < -2 + layer * 2) continue;
        const along = needle / 6;
        const tip = reach * Math.abs(along);
        dab(
          pen,
          x + along * reach * 0.62,
          y + tip * 0.42 - layer * height * 0.012 + dice.between(-0.01, 0.01) * height,
          reach * (0.34 - layer * 0.08),
          height * (0.02 - layer * 0.005),
          along * 0.75,
        );
      }
    }
  }
}

export function paintMeadow(
  scene: Scene,
  depth: number,
  line: Line,
  colours: readonly string[],
  flowers?: readonly string[],
): void {
  const { dice, width, height, noise, light } = scene;
  // Needs at least two colours, ordered from dark to light: one alone would divide 0 by 0 here,
  // and the gradient below reads the second and the last but one.
  const tones = colours.map((colour, index) =>
    scene.tone(colour, depth, index / (colours.length - 1)),
  );
  const start = dice.between(0, 99);
  scene.paint(
    depth,
    (pen) => {
      const top = Math.min(...Array.from({ length: 40 }, (_, index) => line((index / 39) * width)));
      const blade = 7 + depth * 30;
      pen.fillStyle = fade(pen, top, height, [
        [0, tones.at(-2)!],
        [0.35, tones[1]!],
        [1, tones[0]!],
      ]);
      below(pen, scene, line);
      const rows = Math.ceil((height + MARGIN - top) / (blade * 0.32));
      // Rows go from the far edge to the near one, so nearer blades cover farther ones. Their size
      // grows from 0.5 to almost 1.8 times `blade`.
      for (let row = 0; row < rows; row++) {
        const share = row / rows;
        const size = blade * (0.5 + share * 1.3);
        const count = ((width + 2 * MARGIN) / size) * 3.2;
        for (let index = 0; index < count; index++) {
          const x = dice.between(-MARGIN, width + MARGIN);
          const y = line(x) + (height + MARGIN - top) * share + dice.between(0, blade * 0.4);
          // Rows are shifted along the line, so where the ground lies low they run off the
          // picture; these blades are skipped.
          if (y > height + MARGIN + size) continue;
          // Broad noise groups blades into light and dark patches, and nearer rows get darker.
          // Without the random part, noise of 0.5 at a share of 0.5 gives 0.35, the second of four
          // tones.
          const patch =
            noise.layered(x / 210 + start, y / 90, 3) * 1.9 -
            0.45 +
            dice.between(-0.2, 0.2) -
            share * 0.3;
          const tone =
            tones[Math.max(0, Math.min(tones.length - 1, Math.floor(patch * tones.length)))]!;
          pen.strokeStyle = tone;
          pen.lineWidth = Math.max(0.8, size * 0.09);
          const bend = dice.between(-0.35, 0.35) * size;
          pen.beginPath();
          pen.moveTo(x, y + size * 0.2);
          pen.quadraticCurveTo(x, y - size * 0.4, x + bend, y - size * dice.between(0.6, 1));
          pen.stroke();
          // Flowers gather in the bright patches: the chance is 0.07 up to a patch of 0.4 and 0.17
          // at 0.8.
          if (flowers && dice.chance(0.07 + 0.25 * Math.max(0, patch - 0.4))) {
            pen.fillStyle = scene.tone(dice.pick(flowers), depth, dice.between(0.5, 1));
            const petal = size * 0.13;
            dab(pen, x + bend, y - size * 0.8, petal, petal * 0.75, bend);
          }
        }
      }
      const sheen = light.hour === "night" ? 0.12 : 0.3;
      const beam = pen.createRadialGradient(
        light.from.x * width,
        top,
        0,
        light.from.x * width,
        top,
        width * 0.8,
      );
      beam.addColorStop(0, clear(light.sun, sheen));
      beam.addColorStop(1, clear(light.sun, 0));
      wash(pen, scene, beam);
    },
    {},
  );
}
