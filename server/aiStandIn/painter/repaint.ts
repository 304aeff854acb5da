/*
 * Repaints a given picture in a style named by the words. The picture is laid into a scene and
 * rendered once as it is; then the same scene is simplified, styled and rendered again. The second
 * rendering is blended over the first according to the strength. Pixel work happens on the scene's
 * canvases in place, so the plain rendering must be taken first.
 */
import { type Canvas, createCanvas, type Image } from "@napi-rs/canvas";
import { Dice } from "../../media/Dice";
import type { Size } from "../../media/svg";
import { styleIn } from "./readBrief";
import { mixRgb, rgbOf, soft } from "./colour";
import { lightAt } from "./light";
import { still } from "./render";
import { MARGIN, type Pen, Scene } from "./Scene";
import { contoursOf, gatherAreas } from "./simplify";
import { applyStyle, brightnessOf, recolour, saturate, type StyleName, type Tint } from "./styles";

export interface RepaintJob {
  readonly words: string;
  readonly seed: string;
  readonly pixels: Size;
  /** From 0, which shows nothing of the style, to 1, which shows it fully. */
  readonly strength: number;
}

interface Preparation {
  /** How large the areas are into which details are merged, in units of the scene. */
  readonly areas?: number;
  /** How dark the contours are drawn. */
  readonly lines?: number;
  /** Lightens a dark picture, for styles on paper. */
  readonly isOnPaper?: boolean;
  readonly tint?: Tint;
}

/**
 * Sizes are in scene units and get multiplied by the scale in `prepare`, so that a style looks
 * alike at any resolution. An empty entry leaves the picture as it is.
 */
const PREPARATIONS: Record<StyleName, Preparation> = {
  ink: { areas: 9, lines: 0.75, isOnPaper: true, tint: (colour) => saturate(colour, 0.6) },
  oil: { areas: 6 },
  watercolour: { areas: 9, lines: 0.4, isOnPaper: true },
  cyber: { areas: 3, tint: neon },
  film: {},
  anime: { areas: 6, lines: 0.8 },
  mono: {},
  sketch: { areas: 3, lines: 1, isOnPaper: true, tint: fade },
  pixel: { areas: 6 },
};

export function repaint(image: Image, { words, seed, pixels, strength }: RepaintJob): Canvas {
  const dice = new Dice(seed);
  const scene = new Scene(pixels, lightAt("day", "clear", dice), dice);
  scene.paint(0, (pen) => lay(pen, scene, image));
  const picture = still(scene);
  const style = styleIn(words) ?? (/古|中国风/.test(words) ? "ink" : "oil");
  scene.retouch((canvas) => prepare(canvas, scene.scale, PREPARATIONS[style]));
  applyStyle(scene, style);
  const pen = picture.getContext("2d");
  // The square root keeps the style visible even at a low strength.
  pen.globalAlpha = Math.sqrt(strength);
  // A strength of 0.25 gives an alpha of 0.5; at 0 the plain picture stays, and at 1 the styled
  // one covers it.
  pen.drawImage(still(scene), 0, 0);
  return picture;
}

function prepare(
  canvas: Canvas,
  scale: number,
  { areas, lines, isOnPaper, tint }: Preparation,
): Canvas {
  const pen = canvas.getContext("2d");
  if (isOnPaper) recolour(canvas, lighten(canvas));
  // Contours are taken after lightening but before details are merged and tinted, so they follow
  // the original edges.
  const contours = lines && contoursOf(canvas, Math.max(0.6, 1.6 * scale));
  if (areas) gatherAreas(canvas, areas * scale);
  if (tint) recolour(canvas, tint);
  if (!contours) return canvas;
  // The contours are in canvas pixels, so a leftover transform would misplace them. Multiplying
  // can only darken what is below.
  pen.resetTransform();
  pen.globalCompositeOperation = "multiply";
  pen.globalAlpha = lines;
  pen.drawImage(contours, 0, 0);
  return canvas;
}

const PAPER_BRIGHTNESS = 0.62;

/**
 * Finds a power curve that moves the mean brightness to 0.62. A mean of 0.2 gives a power of about
 * 0.3, and 0.2 ** 0.3 is about 0.62. A picture that is already brighter gets power 1 and stays
 * unchanged.
 */
function lighten(canvas: Canvas): Tint {
  const point = createCanvas(8, 8);
  const pen = point.getContext("2d");
  pen.drawImage(canvas, 0, 0, 8, 8);
  const { data } = pen.getImageData(0, 0, 8, 8);
  let sum = 0;
  for (let at = 0; at < data.length; at += 4) sum += brightnessOf(data.subarray(at, at + 3));
  // The limits keep the logarithm away from 0 and 1, where it would be infinite or make the
  // division fail.
  const mean = Math.min(0.95, Math.max(0.05, (sum * 4) / data.length));
  const power = Math.min(1, Math.log(PAPER_BRIGHTNESS) / Math.log(mean));
  return (colour) => {
    for (let channel = 0; channel < 3; channel++)
      colour[channel] = 255 * (colour[channel]! / 255) ** power;
  };
}

const NIGHT = rgbOf("#0b0a2e");
const DUSK = rgbOf("#a02a9c");
const GLARE = rgbOf("#8cf2ff");

/**
 * Replaces brightness with a ramp from `NIGHT` through `DUSK` to `GLARE`; both halves meet at
 * `DUSK`. The final mix keeps part of the own colour, so different hues stay distinguishable.
 */
function neon(colour: [number, number, number]): void {
  const bright = brightnessOf(colour);
  const light =
    bright < 0.55
      ? mixRgb(NIGHT, DUSK, soft(0.05, 0.55, bright))
      : mixRgb(DUSK, GLARE, soft(0.55, 1, bright));
  [colour[0], colour[1], colour[2]] = mixRgb(colour, light, 0.58);
}

/**
 * Lifts black to 130 and leaves white at about 255, like a pale drawing.
 */
function fade(colour: [number, number, number]): void {
  for (let channel = 0; channel < 3; channel++) colour[channel] = 130 + colour[channel]! * 0.49;
}

/**
 * Scene units per pixel of the coarse copy: a scene of 1000 by 500 becomes 8 by 4 pixels, and
 * stretching that back blurs it.
 */
const BLUR = 140;

/**
 * Draws the whole picture, with white where it is transparent. If the scene has another shape, a blurred copy
 * fills the rest.
 */
function lay(pen: Pen, { width, height }: Scene, image: Image): void {
  const draw = (on: Pen, scale: number) => {
    const [wide, high] = [image.width * scale, image.height * scale];
    on.fillStyle = "#ffffff";
    on.fillRect((width - wide) / 2, (height - high) / 2, wide, high);
    on.drawImage(image, (width - wide) / 2, (height - high) / 2, wide, high);
  };
  const scales = [width / image.width, height / image.height];
  const around = createCanvas(Math.ceil(width / BLUR), Math.ceil(height / BLUR));
  const coarse = around.getContext("2d");
  // Lets `draw` use scene units on the tiny canvas too.
  coarse.scale(around.width / width, around.height / height);
  // The larger scale covers the scene, the smaller one fits inside it. For a scene of 1000 by 1000
  // and a picture of 800 by 400 they are 2.5 and 1.25, leaving blurred bands above and below.
  draw(coarse, Math.max(...scales));
  pen.imageSmoothingQuality = "high";
  pen.drawImage(around, -MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN);
  draw(pen, Math.min(...scales));
}
