/*
 * Paints the basic marks of a scene on a canvas: gradients, glows, tints, leaves and computed
 * textures. The functions keep no state of their own; everything goes through the pen that the
 * caller passes, and some of them leave its `fillStyle` changed. Leaves are the most involved,
 * since a few circles become many small ellipses, painted from dark to light.
 */
import { createCanvas } from "@napi-rs/canvas";
import type { Dice } from "../../media/Dice";
import { clear, mix } from "./colour";
import { MARGIN, type Pen, type Scene } from "./Scene";

export type Stops = readonly (readonly [at: number, colour: string])[];

export function fade(pen: Pen, from: number, to: number, stops: Stops) {
  const gradient = pen.createLinearGradient(0, from, 0, to);
  for (const [at, colour] of stops) gradient.addColorStop(at, colour);
  return gradient;
}

export function glow(
  pen: Pen,
  x: number,
  y: number,
  radius: number,
  colour: string,
  strength = 1,
): void {
  const gradient = pen.createRadialGradient(x, y, 0, x, y, radius);
  for (const [at, share] of [
    [0, 1],
    [0.15, 0.62],
    [0.35, 0.3],
    [0.65, 0.09],
    [1, 0],
  ] as const)
    gradient.addColorStop(at, clear(colour, share * strength));
  pen.fillStyle = gradient;
  // The corners of the square lie outside the circle but stay untouched, because the last stop has
  // no opacity.
  pen.fillRect(x - radius, y - radius, radius * 2, radius * 2);
}

/** Colours only what is already painted on this plane. */
export function wash(pen: Pen, scene: Scene, fill: Pen["fillStyle"], strength = 1): void {
  pen.save();
  pen.globalCompositeOperation = "source-atop";
  pen.globalAlpha = strength;
  pen.fillStyle = fill;
  // Reaches past the scene by `MARGIN` on each side, so that paint outside the frame is tinted as
  // well.
  pen.fillRect(-MARGIN, -MARGIN, scene.width + 2 * MARGIN, scene.height + 2 * MARGIN);
  pen.restore();
}

export function dab(
  pen: Pen,
  x: number,
  y: number,
  length: number,
  width: number,
  angle: number,
): void {
  pen.beginPath();
  pen.ellipse(x, y, length, width, angle, 0, Math.PI * 2);
  pen.fill();
}

export interface Leaves {
  /** From the darkest to the lightest. */
  readonly colours: readonly string[];
  readonly size: number;
  /** Which way the light comes from: -1 left, 1 right. */
  readonly side: number;
}

export interface Mass {
  readonly x: number;
  readonly y: number;
  readonly radius: number;
}

export function foliage(
  pen: Pen,
  dice: Dice,
  masses: readonly Mass[],
  { colours, size, side }: Leaves,
): void {
  const left = Math.min(...masses.map(({ x, radius }) => x - radius));
  const right = Math.max(...masses.map(({ x, radius }) => x + radius));
  const top = Math.min(...masses.map(({ y, radius }) => y - radius));
  const bottom = Math.max(...masses.map(({ y, radius }) => y + radius));
  for (const { x, y, radius } of masses) {
    // The count grows with the area of the mass: radius 40 and size 10 give 16 * 2.1 = 33.6, so 34
    // dabs.
    const dabs = Array.from({ length: Math.ceil((radius / size) ** 2 * 2.1) }, () => {
      const angle = dice.between(0, Math.PI * 2);
      // The square root spreads the dabs evenly over the disc; a plain roll would crowd them in
      // the middle.
      const reach = Math.sqrt(dice.roll());
      const [across, up] = [Math.cos(angle) * reach, Math.sin(angle) * reach];
      const [atX, atY] = [x + across * radius * 1.12, y + up * radius];
      const whole =
        ((atX - left) / (right - left) - 0.5) * side - ((atY - top) / (bottom - top) - 0.5);
      // Canvas y grows downward, so a negative `up` is the upper part of the mass and gets
      // lighter. `own` shades the single mass, while `whole` shades by the place among all masses.
      const own = across * side * 0.55 - up * 0.8;
      return { atX, atY, lit: 0.44 + own * 0.3 + whole * 0.42 + dice.between(-0.09, 0.09) };
    }).toSorted((a, b) => a.lit - b.lit);
    for (const { atX, atY, lit } of dabs) {
      // `lit` can fall below 0 or rise above 1, hence the limits. With 5 colours, 0.5 picks index
      // 2 and 1.1 picks the last.
      pen.fillStyle =
        colours[Math.max(0, Math.min(colours.length - 1, Math.floor(lit * colours.length)))]!;
      dab(
        pen,
        atX,
        atY,
        size * dice.between(0.75, 1.35),
        size * dice.between(0.5, 0.8),
        dice.between(0, 3.2),
      );
    }
  }
}

/**
 * Spreads `count` colours evenly along the given ones, both ends included. It needs at least two
 * of each. For 3 colours and a count of 5, index 3 gives `at` 1.5, halfway between the second and
 * the third.
 */
export const shades = (colours: readonly string[], count: number): string[] =>
  Array.from({ length: count }, (_, index) => {
    const at = (index / (count - 1)) * (colours.length - 1);
    const from = Math.min(colours.length - 2, Math.floor(at));
    return mix(colours[from]!, colours[from + 1]!, at - from);
  });

/** `fineness` is in pixels per unit. */
export function texture(
  pen: Pen,
  region: { x: number; y: number; width: number; height: number },
  fineness: number,
  colourAt: (x: number, y: number, out: Uint8ClampedArray, at: number) => void,
): void {
  // A region 200 units wide at a fineness of 0.5 gets 100 columns, which are then stretched back
  // to 200.
  const columns = Math.max(2, Math.round(region.width * fineness));
  const rows = Math.max(2, Math.round(region.height * fineness));
  const canvas = createCanvas(columns, rows);
  const own = canvas.getContext("2d");
  const image = own.createImageData(columns, rows);
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < columns; column++)
      colourAt(
        region.x + (column / columns) * region.width,
        region.y + (row / rows) * region.height,
        image.data,
        (row * columns + column) * 4,
      );
  // `putImageData` ignores the transform and clip of a canvas, so the pixels go through a canvas
  // of their own. They start transparent, so `colourAt` has to write the opacity too.
  own.putImageData(image, 0, 0);
  pen.drawImage(canvas, region.x, region.y, region.width, region.height);
}
