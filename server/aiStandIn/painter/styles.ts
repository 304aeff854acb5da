/*
 * Gives a painted scene one of nine looks. Each look is a `Style` with optional parts, and
 * `applyStyle` runs them in a fixed order: `tint` changes the pixels of a picture, `repaint` may
 * then replace that picture, and `cover` paints over the result. Because of this order, `strokes`
 * and `hatch` read colours that are already tinted. `applyStyle` doesn't use `light`, which only
 * offers changed light values. Random choices come from the scene's own `dice`.
 */
import { type Canvas, createCanvas, type SKRSContext2D } from "@napi-rs/canvas";
import type { Dice } from "../../media/Dice";
import { dab, glow } from "./brushes";
import { clear, soft } from "./colour";
import type { Light } from "./light";
import type { Scene } from "./Scene";

/** Changes a pixel's colour in place. The channels go from 0 to 255. */
export type Tint = (colour: [red: number, green: number, blue: number]) => void;

/**
 * A part that is left out skips its step, so `mono` can consist of a tint alone.
 */
export interface Style {
  /**
   * Returns only the values that differ from the given light; an empty object changes nothing.
   */
  readonly light?: (light: Light) => Partial<Light>;
  readonly tint?: Tint;
  /** Repaints `canvas`, the picture of one plane of the scene. */
  readonly repaint?: (canvas: Canvas, scene: Scene) => Canvas;
  /** Paints something on top of the picture, such as the grain of its paper. */
  readonly cover?: (pen: SKRSContext2D, scene: Scene) => void;
}

/**
 * Gives 0 for black and 1 for white, as the weights add up to 1. Pure green gives 0.59, pure blue
 * only 0.11.
 */
export const brightnessOf = ([red, green, blue]: Iterable<number>) =>
  (red! * 0.3 + green! * 0.59 + blue! * 0.11) / 255;

/**
 * Moves each channel away from the pixel's grey, or towards it if `times` is below 1. With 1.22,
 * (200, 100, 100) has grey 130 and becomes about (215, 93, 93). The brightness stays the same, but
 * channels can leave the range from 0 to 255.
 */
export function saturate(colour: [number, number, number], times: number): void {
  const grey = brightnessOf(colour) * 255;
  for (let channel = 0; channel < 3; channel++)
    colour[channel] = grey + (colour[channel]! - grey) * times;
}

const PAPER = [246, 240, 227] as const;
const INK = [34, 37, 44] as const;

const ink: Style = {
  light: ({ hour }) =>
    hour === "night"
      ? {
          sky: ["#8d9396", "#b3b5b2", "#d5d2c8", "#ebe6d8"],
          sun: "#ffffff",
          shade: "#5f666e",
          haze: "#ddd8ca",
          density: 1.05,
        }
      : {
          sky: ["#dcd8ca", "#e9e4d6", "#f2eddf", "#f8f4e8"],
          sun: "#ffffff",
          shade: "#6f757b",
          haze: "#f1ecde",
          density: 1.1,
        },
  tint(colour) {
    const [red, green, blue] = colour;
    // 0 stands for bare paper and 1 for full ink, so dark pixels get the most ink.
    const dark = soft(0.06, 0.86, 1 - brightnessOf(colour)) ** 0.95;
    // Keeps strong reds.
    const accent = soft(36, 110, red - Math.max(green, blue)) * 0.8 + 0.1;
    for (let channel = 0; channel < 3; channel++) {
      const wash = PAPER[channel]! + (INK[channel]! - PAPER[channel]!) * dark;
      // `accent` is the share of the pixel's own colour that survives: at 0.1, a tenth of its
      // distance from the wash remains.
      colour[channel] = wash + (colour[channel]! - wash) * accent;
    }
  },
  cover(pen, scene) {
    // The fibres come first, so that the red stamp lies on top of the grain.
    fibres(pen, scene, 0.09);
    const { width, height, dice } = scene;
    // Leaves 52 units free beside the stamp on either side: at the right it starts at `width -
    // 104` and is 52 wide.
    const [size, x, y] = [52, dice.chance(0.5) ? width - 104 : 52, height * 0.07];
    pen.fillStyle = clear("#b5352a", 0.9);
    pen.beginPath();
    pen.roundRect(x, y, size, size * 1.25, 6);
    pen.fill();
    pen.strokeStyle = "#f6eddc";
    pen.lineWidth = 3.4;
    pen.lineCap = "round";
    // The strokes are offsets from the stamp's upper left corner and have to stay within its 52 by
    // 65 units.
    for (const [fromX, fromY, toX, toY] of [
      [10, 14, 42, 14],
      [26, 8, 26, 30],
      [12, 30, 42, 30],
      [12, 40, 12, 56],
      [12, 40, 40, 40],
      [40, 40, 40, 56],
      [20, 48, 33, 48],
      [12, 56, 40, 56],
    ] as const) {
      pen.beginPath();
      pen.moveTo(x + fromX, y + fromY);
      pen.lineTo(x + toX, y + toY);
      pen.stroke();
    }
  },
};

const oil: Style = {
  tint: (colour) => saturate(colour, 1.22),
  // Lays broad strokes first and finer ones over them. The second pass takes its colours and
  // directions from `canvas`, not from the coarse result, and so brings back detail. This works
  // because `strokes` leaves its inputs unchanged.
  repaint(canvas, { dice, scale }) {
    const coarse = strokes(canvas, dice, 13 * scale);
    return strokes(coarse, dice, 6 * scale, canvas);
  },
  cover: (pen, scene) => weave(pen, scene),
};

const watercolour: Style = {
  tint(colour) {
    saturate(colour, 0.9);
    // Lifts the dark tones towards white: 0 becomes about 31, while 255 stays 255.
    for (let channel = 0; channel < 3; channel++)
      colour[channel] = 255 - (255 - colour[channel]!) * 0.88;
  },
  // The strokes are mostly transparent, so the picture beneath still shows its shapes.
  repaint: (canvas, { dice, scale }) => strokes(canvas, dice, 9 * scale, canvas, 0.28),
  cover(pen, scene) {
    fibres(pen, scene, 0.13);
    const { width, height, noise } = scene;
    pen.fillStyle = "#fdfaf2";
    // Paints an uneven border that looks like bare paper.
    for (const [length, at] of [
      [width, (along: number, out: number) => [along, out]],
      [width, (along: number, out: number) => [along, height - out]],
      [height, (along: number, out: number) => [out, along]],
      [height, (along: number, out: number) => [width - out, along]],
    ] as const) {
      pen.beginPath();
      pen.moveTo(...(at(-80, -80) as [number, number]));
      // Starts and ends 80 units beyond the corners, so that neighbouring sides overlap there. The
      // inner line lies 20 units from the edge where the noise is 0, and 54 where it is 1.
      for (let along = -80; along <= length + 80; along += 4)
        pen.lineTo(
          ...(at(along, 20 + 34 * noise.layered(along / 90 + length, at(1, 0)[0]! / 9, 4)) as [
            number,
            number,
          ]),
        );
      pen.lineTo(...(at(length + 80, -80) as [number, number]));
      pen.fill();
    }
  },
};

const cyber: Style = {
  light: () => ({
    sky: ["#0b0726", "#2a1152", "#7a1f7c", "#ff5f9e"],
    sun: "#b9a4ff",
    shade: "#38277a",
    haze: "#6f2f92",
  }),
  tint(colour) {
    const bright = brightnessOf(colour);
    saturate(colour, 1.25);
    // Bright pixels gain red and dark ones lose it: white gets about 22 more, black about 12 less.
    // The blue shift below works the other way round, with 16 more for black and none for white.
    colour[0] += (bright - 0.35) * 34;
    colour[1] -= 6;
    colour[2] += 16 * (1 - bright);
  },
};

const film: Style = {
  tint(colour) {
    const bright = brightnessOf(colour);
    saturate(colour, 0.82);
    // Lifts black to (22, 20, 30), which is slightly blue, and turns white into about (255, 246,
    // 220), which is warm.
    const fade = [22 + bright * 10, 20 + bright * 2, 30 - bright * 34];
    for (let channel = 0; channel < 3; channel++)
      colour[channel] = colour[channel]! * 0.88 + fade[channel]!;
  },
  cover(pen, { width, height, dice }) {
    // Chosen once, so that both glows come from the same side.
    const isLeft = dice.chance(0.5);
    // "screen" can only brighten what lies below. The mode has to be set back before the text,
    // which should cover the picture normally.
    pen.globalCompositeOperation = "screen";
    glow(pen, isLeft ? 0 : width, height * dice.between(0.2, 0.8), width * 0.62, "#ff7a3c", 0.62);
    glow(pen, isLeft ? 0 : width, height * dice.between(0.2, 0.8), width * 0.35, "#ffd27a", 0.5);
    pen.globalCompositeOperation = "source-over";
    pen.fillStyle = "#ff8a3a";
    pen.font = "600 26px monospace";
    // The day goes no higher than 28, so it exists in every month.
    pen.fillText(
      `'${dice.pick(["88", "93", "96", "99"])} ${Math.floor(dice.between(1, 12))} ${Math.floor(dice.between(1, 28))}`,
      width - 170,
      height - 46,
    );
  },
};

const anime: Style = {
  // Only the day gets its own sky; at other hours the scene's light stays as it is.
  light: ({ hour }) =>
    hour === "day"
      ? {
          sky: ["#1668c9", "#3fa0ee", "#9ad8fa", "#eafaff"],
          sun: "#fffdf0",
          shade: "#8da4de",
          haze: "#c2e6fa",
        }
      : {},
  tint(colour) {
    saturate(colour, 1.28);
    for (let channel = 0; channel < 3; channel++)
      colour[channel] = 255 * soft(-0.16, 1.1, colour[channel]! / 255);
  },
};

const mono: Style = {
  tint(colour) {
    const grey = 255 * soft(-0.08, 1.04, brightnessOf(colour));
    // Warms the grey a little: 200 becomes (202, 200, 197).
    [colour[0], colour[1], colour[2]] = [grey * 1.01, grey, grey * 0.985];
  },
};

const sketch: Style = {
  light: () => ({
    sky: ["#ffffff", "#ffffff", "#ffffff", "#ffffff"],
    haze: "#ffffff",
    density: 0.9,
  }),
  tint(colour) {
    // White becomes 250 and black 45, so neither end is pure. The three channels stay almost
    // equal, which lets `hatch` read the red one as the tone.
    const light = 250 - (1 - brightnessOf(colour)) ** 1.3 * 205;
    [colour[0], colour[1], colour[2]] = [light, light - 1, light - 5];
  },
  repaint: (canvas, scene) => hatch(canvas, scene),
  cover: (pen, scene) => fibres(pen, scene, 0.1),
};

const pixel: Style = {
  tint(colour) {
    saturate(colour, 1.2);
    // Leaves few steps per channel: 100 becomes 96. 255 becomes 264, which is cut back to 255 when
    // `recolour` stores it.
    for (let channel = 0; channel < 3; channel++)
      colour[channel] = Math.round(colour[channel]! / 24) * 24;
  },
  repaint(canvas, { scale }) {
    // One block covers 7 units of the scene: at scale 1, a side of 700 pixels shrinks to 100.
    const [width, height] = [canvas.width, canvas.height].map((side) =>
      Math.round(side / (7 * scale)),
    ) as [number, number];
    const small = createCanvas(width, height);
    small.getContext("2d").drawImage(canvas, 0, 0, width, height);
    const large = createCanvas(canvas.width, canvas.height);
    const pen = large.getContext("2d");
    // Without this, enlarging would blur the blocks into each other.
    pen.imageSmoothingEnabled = false;
    pen.drawImage(small, 0, 0, large.width, large.height);
    return large;
  },
};

/**
 * The keys are the names that `applyStyle` accepts, and `StyleName` follows them, so a new style
 * only has to be added here.
 */
export const STYLES = { ink, oil, watercolour, cyber, film, anime, mono, sketch, pixel };
export type StyleName = keyof typeof STYLES;

export function applyStyle(scene: Scene, name: StyleName): void {
  const { tint, repaint, cover }: Style = STYLES[name];
  scene.retouch((canvas) => {
    // Has to come before `repaint`, which picks up its colours from the tinted pixels.
    if (tint) recolour(canvas, tint);
    return repaint ? repaint(canvas, scene) : canvas;
  });
  // Comes after the retouching, so the grain, stamps and borders keep their own colours.
  if (cover) scene.paint(1, (pen) => cover(pen, scene), { isFixed: true });
}

export function recolour(canvas: Canvas, tint: Tint): void {
  const pen = canvas.getContext("2d");
  const image = pen.getImageData(0, 0, canvas.width, canvas.height);
  const { data } = image;
  // One array serves all pixels to avoid creating one for each, so a tint must change it in place
  // and not keep it.
  const colour: [number, number, number] = [0, 0, 0];
  for (let at = 0; at < data.length; at += 4) {
    // Fully transparent pixels have no visible colour to change.
    if (data[at + 3] === 0) continue;
    colour[0] = data[at]!;
    colour[1] = data[at + 1]!;
    colour[2] = data[at + 2]!;
    tint(colour);
    // The image data rounds and limits values to 0 to 255, so tints may overshoot. Alpha isn't
    // written, and outlines keep their shape.
    data[at] = colour[0];
    data[at + 1] = colour[1];
    data[at + 2] = colour[2];
  }
  pen.putImageData(image, 0, 0);
}

/** Paints brush strokes over a copy of `base` that follow the forms and colours of `model`. */
function strokes(base: Canvas, dice: Dice, size: number, model = base, opacity = 1): Canvas {
  const { width, height } = model;
  const { data } = model.getContext("2d").getImageData(0, 0, width, height);
  const canvas = createCanvas(width, height);
  const pen = canvas.getContext("2d");
  pen.drawImage(base, 0, 0);
  // Adds up all four channels, from 0 to 1020. Alpha counts too, so the outline of a figure on a
  // transparent plane shows up as an edge. Positions outside the picture use its nearest pixel.
  const grey = (x: number, y: number) => {
    const at =
      (Math.min(height - 1, Math.max(0, y | 0)) * width + Math.min(width - 1, Math.max(0, x | 0))) *
      4;
    return data[at]! + data[at + 1]! + data[at + 2]! + data[at + 3]!;
  };
  // The step is smaller than a stroke's `size`, so that strokes overlap. `size` must be above 0,
  // or the loops never end.
  for (let row = 0; row < height; row += size * 0.8)
    for (let column = 0; column < width; column += size * 0.8) {
      const x = column + dice.between(-0.5, 0.5) * size;
      const y = row + dice.between(-0.5, 0.5) * size;
      const at =
        (Math.min(height - 1, Math.max(0, y | 0)) * width +
          Math.min(width - 1, Math.max(0, x | 0))) *
        4;
      // Puts no stroke where the model is largely transparent; there the copy of `base` remains as
      // it was.
      if (data[at + 3]! < 200) continue;
      const across = grey(x + size, y) - grey(x - size, y);
      const down = grey(x, y + size) - grey(x, y - size);
      const isFlat = Math.abs(across) + Math.abs(down) < 14;
      // Strokes run at right angles to the steepest change, so along edges: if only `across`
      // differs from 0, the stroke is upright. In flat areas that direction would be mere noise,
      // so strokes lie almost level and sway by at most 0.25 radians.
      const angle = isFlat ? 0.25 * Math.sin(x / size / 9) : Math.atan2(down, across) + Math.PI / 2;
      const light = dice.between(-13, 13);
      pen.fillStyle = `rgba(${data[at]! + light}, ${data[at + 1]! + light}, ${data[at + 2]! + light}, ${opacity})`;
      dab(pen, x, y, size * dice.between(0.9, 1.7), size * dice.between(0.32, 0.5), angle);
    }
  return canvas;
}

function hatch(canvas: Canvas, { scale, dice }: Scene): Canvas {
  const pen = canvas.getContext("2d");
  const { width, height } = canvas;
  const image = pen.getImageData(0, 0, width, height);
  const { data } = image;
  // Tones and edges have to come from the unchanged pixels, as the loop overwrites `data` while
  // later pixels still look at their neighbours.
  const source = data.slice();
  const gap = Math.max(1, Math.round(1.4 * scale));
  // Nearly transparent pixels count as white, so a dark figure gets an outline against them.
  const tone = (at: number) => (source[at + 3]! < 40 ? 255 : source[at]!);
  // Leaves out a border of `gap` pixels, so that the neighbours read below always exist.
  for (let y = gap; y < height - gap; y++)
    for (let x = gap; x < width - gap; x++) {
      const at = (y * width + x) * 4;
      if (source[at + 3] === 0) continue;
      const edge =
        Math.abs(tone(at + gap * 4) - tone(at - gap * 4)) +
        Math.abs(tone(at + gap * width * 4) - tone(at - gap * width * 4));
      // Makes slanting lines, which the inner sine bends slowly so that they don't look ruled.
      const line = Math.sin((x + y * 0.8) / (1.7 * scale) + Math.sin(y / (30 * scale)) * 2);
      // Hatches only tones below 170, and only on the positive half of the wave. A tone of 70 gets
      // up to 55 darker.
      const shade = source[at]! < 170 ? (170 - source[at]!) * 0.55 * Math.max(0, line) : 0;
      // Pulls tones towards 236, then takes away hatching and outline. A tone of 70 on the crest
      // of a line, away from edges, gives 236 - 141 - 55, so about 40 before the random grain.
      const value =
        236 + (source[at]! - 236) * 0.85 - shade - Math.min(130, edge * 1.7) + dice.between(-7, 7);
      data[at] = value;
      data[at + 1] = value - 1;
      data[at + 2] = value - 5;
    }
  pen.putImageData(image, 0, 0);
  return canvas;
}

/** The grain of handmade paper. */
function fibres(pen: SKRSContext2D, { width, height, dice }: Scene, strength: number): void {
  // The number is fixed, so a larger scene has sparser fibres. `strength` is the highest opacity
  // that a fibre can get.
  for (let fibre = 0; fibre < 5200; fibre++) {
    pen.fillStyle = clear(
      dice.chance(0.55) ? "#6f624c" : "#ffffff",
      dice.between(0.2, 1) * strength,
    );
    dab(
      pen,
      dice.between(0, width),
      dice.between(0, height),
      dice.between(1, 12),
      dice.between(0.5, 1.6),
      dice.between(0, 3.2),
    );
  }
}

/** The threads of a canvas, seen through the paint. */
function weave(pen: SKRSContext2D, { width, height }: Scene): void {
  // The light threads lie 2 units beside the dark ones. With a width of 1.6 and a spacing of 5,
  // they never cover dark threads of the same direction.
  for (const [colour, shift] of [
    ["#000000", 0],
    ["#ffffff", 2],
  ] as const) {
    pen.fillStyle = clear(colour, 0.05);
    for (let x = shift; x < width; x += 5) pen.fillRect(x, 0, 1.6, height);
    for (let y = shift; y < height; y += 5) pen.fillRect(0, y, width, 1.6);
  }
}
