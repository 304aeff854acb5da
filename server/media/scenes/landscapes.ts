/*
 * Builds four scenes, hills, sea, city and lanterns, on one common frame. `landscape` wraps a
 * drawing function: it picks a palette, defines the gradients `sky` and `light`, paints the sky
 * and hands over the canvas with the palette added. The drawing functions return SVG text from
 * back to front, so what comes later covers what came before. `drawLight` refers to the `light`
 * gradient by its id and so depends on the wrapper.
 */
import type { Dice } from "../Dice";
import { box, circle, gradient, ground, mix, n, times, type Point, type Size } from "../svg";
import { type Canvas, halo, rollingLine, stars } from "./Canvas";

interface Palette {
  /** The colours of the sky, from the top down. */
  sky: readonly [string, string, string];
  /**
   * The colour of the most distant shapes. Scenes with depth mix it step by step towards `near`.
   */
  far: string;
  near: string;
  light: string;
}

const DAY: readonly Palette[] = [
  { sky: ["#2b5876", "#d98c6a", "#f7d9a8"], far: "#c9826b", near: "#3a2436", light: "#fff1cf" },
  { sky: ["#8fc7d6", "#cfe5dc", "#f6efd9"], far: "#9dbfb4", near: "#23514f", light: "#fffdf2" },
  { sky: ["#e24939", "#f0875a", "#f9cf8b"], far: "#d96a4e", near: "#4b1f33", light: "#ffe9b8" },
  { sky: ["#6f8fc9", "#c7b4dc", "#f6d3cf"], far: "#a99bc9", near: "#37325e", light: "#fff6ee" },
  { sky: ["#f3e3c3", "#f1cfa6", "#e9b58a"], far: "#c9a27d", near: "#54644a", light: "#fffaf0" },
];

const NIGHT: readonly Palette[] = [
  { sky: ["#0e1530", "#25356b", "#6a5b95"], far: "#3b3f74", near: "#0b1024", light: "#fdf0c8" },
  { sky: ["#071d2b", "#114357", "#4b8f8c"], far: "#1f5a66", near: "#04141d", light: "#f4f1d6" },
  { sky: ["#1d1030", "#5b2352", "#c4574f"], far: "#6d2d54", near: "#150a22", light: "#ffdf9e" },
];

interface Landscape extends Canvas {
  readonly palette: Palette;
}

/**
 * Takes the drawing function and its palettes once and returns the function to call for each
 * canvas. The palette goes into a copy, so the caller's canvas stays unchanged.
 */
const landscape =
  (draw: (canvas: Landscape) => string, palettes: readonly Palette[]) =>
  (canvas: Canvas): string => {
    const palette = canvas.dice.pick(palettes);
    const sky = gradient("sky", palette.sky) + halo("light", palette.light);
    return sky + box([0, 0], canvas, "url(#sky)") + draw({ ...canvas, palette });
  };

/**
 * These calls run while the module loads. That works because `hills` and the others are hoisted
 * function declarations; as `const` arrows further down they could not be used here yet.
 */
export const drawHills = landscape(hills, [...DAY, ...NIGHT]);
export const drawSea = landscape(sea, [...DAY, ...NIGHT]);
export const drawCity = landscape(city, NIGHT);
export const drawLanterns = landscape(lanterns, NIGHT);

function hills(canvas: Landscape): string {
  const { dice, palette, width, height } = canvas;
  const ridges = 5;
  return (
    drawLight(canvas, height * dice.between(0.2, 0.42)) +
    times(ridges, (index) => {
      // From 0 at the back to 1 in front, the ridges move down from 0.48 to 0.84 of the height and
      // flatten, their swing falling from 0.13 to 0.06.
      const depth = index / (ridges - 1);
      const level = height * (0.48 + depth * 0.36);
      const points = rollingLine(dice, width, level, height * (0.13 - depth * 0.07));
      return ground(points, height, mix(palette.far, palette.near, depth));
    })
  );
}

function sea(canvas: Landscape): string {
  const { dice, palette, width, height } = canvas;
  const horizon = height * dice.between(0.5, 0.62);
  // Chosen here and passed to `drawLight`, so that the glints on the water can lie below the
  // light.
  const lightX = width * dice.between(0.3, 0.7);
  // The line can dip 0.02 of the height below the horizon. The sea is painted afterwards and hides
  // that part.
  const shore = rollingLine(dice, width, horizon - height * 0.03, height * 0.05);
  const depth = height - horizon;
  return (
    drawLight(canvas, horizon - height * dice.between(0.08, 0.25), lightX) +
    ground(shore, horizon, mix(palette.far, palette.near, 0.25)) +
    gradient("sea", [palette.far, palette.near]) +
    box([0, horizon], { width, height: depth }, "url(#sea)") +
    times(26, (index) => {
      // Runs from just above 0 at the horizon to just below 1 at the lower edge. The power of 1.3
      // packs the glints closer towards the horizon: at 0.5 a glint lies only 0.41 of the way
      // down.
      const down = (index + 0.5) / 26;
      const length = dice.between(14, 60) * (0.5 + down);
      const x = lightX + dice.between(-40, 40) * (0.4 + down) - length / 2;
      const glint = { width: length, height: 1 + 2.5 * down };
      return box([x, horizon + depth * down ** 1.3], glint, palette.light, 0.5 - 0.35 * down);
    }) +
    drawBoat([width * dice.between(0.15, 0.85), horizon + depth * 0.3], palette)
  );
}

function drawBoat([x, y]: Point, { near, light }: Palette): string {
  return (
    `<path d="M${n(x - 19)} ${n(y)}h38l-8 9h-23z" fill="${near}"/>` +
    `<path d="M${n(x)} ${n(y - 3)}v-36l18 33z" fill="${light}"/>` +
    `<path d="M${n(x - 3)} ${n(y - 3)}v-28l-13 28z" fill="${light}" opacity=".75"/>`
  );
}

function city(canvas: Landscape): string {
  const { dice, palette, width, height } = canvas;
  // The depths of the streets, from back to front. The box painted after them starts at 0.93 of
  // the height and covers the feet of the houses, which reach 0.94.
  const rows = [0.1, 0.5, 1];
  return (
    stars(canvas, canvas.palette.light) +
    drawLight(canvas, height * dice.between(0.14, 0.28)) +
    rows.map((depth) => drawStreet(canvas, depth)).join("") +
    box([0, height * 0.93], { width, height: height * 0.07 }, palette.near)
  );
}

function drawStreet({ dice, palette, width, height }: Landscape, depth: number): string {
  const colour = mix(palette.far, palette.near, depth);
  let street = "";
  // Starts up to 30 left of the edge, so the row doesn't always begin with a whole house. Each
  // house is at least about 34 wide, which is what ends the loop.
  for (let x = -dice.between(0, 30); x < width;) {
    // Houses in the back row can reach 0.484 of the height, those in front only 0.34, so the back
    // rows can show above.
    const house = {
      width: dice.between(34, 66),
      height: height * dice.between(0.22, 0.5 - depth * 0.16),
    };
    const top = height * 0.94 - house.height;
    // The extra pixel reaches under the next house and closes the seam between them.
    street += box([x, top], { width: house.width + 1, height: house.height }, colour);
    street += drawWindows(dice, [x, top], house, palette.light, 0.35 + depth * 0.55);
    x += house.width;
  }
  return street;
}

function drawWindows(dice: Dice, [x, y]: Point, house: Size, light: string, glow: number): string {
  // Windows sit on a grid of 9 by 13. A house of 50 by 200 has 4 columns and 14 rows, so 56
  // places, each lit by its own roll. One less than 25 high has none, as `times` treats a negative
  // count as 0.
  const columns = Math.floor((house.width - 10) / 9);
  const rows = Math.floor((house.height - 12) / 13);
  const lit = times(columns * rows, (index) => {
    const [column, row] = [index % columns, Math.floor(index / columns)];
    return dice.chance(0.38) ? `M${n(x + 8 + column * 9)} ${n(y + 9 + row * 13)}h4v6h-4z` : "";
  });
  return `<path d="${lit}" fill="${light}" opacity="${n(glow)}"/>`;
}

function lanterns(canvas: Landscape): string {
  const { dice, palette, width, height } = canvas;
  const shore = rollingLine(dice, width, height * 0.86, height * 0.05);
  return (
    halo("warm", "#ff9a3c") +
    stars(canvas, canvas.palette.light) +
    times(16, (index) => {
      // Sizes grow from 5 to 21.5, so larger lanterns cover smaller ones. Their centres go down to
      // 0.78 of the height, above the shore's highest possible point at 0.81.
      const size = 5 + index * 1.1;
      const spot: Point = [width * dice.between(0.06, 0.94), height * dice.between(0.06, 0.78)];
      return drawLantern(spot, size);
    }) +
    ground(shore, height, palette.near)
  );
}

function drawLantern([x, y]: Point, size: number): string {
  // The body narrows from 0.7 of `size` on each side at the top to 0.5 at the bottom.
  const [left, right, top, bottom] = [x - size * 0.7, x + size * 0.7, y - size, y + size];
  return (
    circle([x, y], size * 3.4, "url(#warm)") +
    `<path d="M${n(left)} ${n(top)}Q${n(x)} ${n(top - size * 0.6)} ${n(right)} ${n(top)}` +
    `L${n(x + size * 0.5)} ${n(bottom)}H${n(x - size * 0.5)}Z" fill="#f58a4b"/>` +
    circle([x, y + size * 0.45], size * 0.42, "#ffe9a8", 0.9)
  );
}

/** The sun or the moon, with its glow. */
function drawLight({ dice, palette, width }: Landscape, y: number, x?: number): string {
  // `??` keeps an `x` of 0, and the dice choose a place only when none was given.
  const spot: Point = [x ?? width * dice.between(0.2, 0.8), y];
  const radius = dice.between(24, 46);
  return circle(spot, radius * 4, "url(#light)", 0.7) + circle(spot, radius, palette.light);
}
