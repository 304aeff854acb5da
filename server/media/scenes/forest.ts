/*
 * Draws a forest in five layers, from the distant colour to the dark near one, with glowing dots
 * scattered over them. Each layer paints its trees first, then a bank that covers their feet, then
 * mushrooms on that bank. Later layers are painted over the ones behind them.
 */
import { box, circle, gradient, mix, n, type Point, times } from "../svg";
import { type Canvas, halo } from "./Canvas";

const LOOKS = [
  { sky: ["#123a44", "#2f7a70", "#9fd6b0"], far: "#3f8a7c", near: "#06181f", glow: "#b8ffd9" },
  { sky: ["#1b1d4a", "#4a4a92", "#b59ad6"], far: "#5d5aa6", near: "#0c0d26", glow: "#ffd9f2" },
  { sky: ["#3a2330", "#a3564a", "#f6c48a"], far: "#b3705a", near: "#1a0d14", glow: "#fff0b8" },
];

export function drawForest(canvas: Canvas): string {
  const { dice, width, height } = canvas;
  const { sky, far, near, glow } = dice.pick(LOOKS);
  const layers = 5;
  return (
    gradient("mist", sky) +
    halo("glow", glow) +
    box([0, 0], canvas, "url(#mist)") +
    circle([width * dice.between(0.3, 0.7), height * 0.42], width * 0.55, "url(#glow)", 0.7) +
    times(layers, (index) => {
      const depth = index / (layers - 1);
      const colour = mix(far, near, depth);
      const floor = height * (0.72 + 0.2 * depth);
      // `times` rounds its count, so the layers hold 9, 8, 6, 5 and 3 trees from back to front,
      // while the mushrooms increase from 2 to 6.
      return (
        times(9 - index * 1.5, () => drawTree(canvas, floor, depth, colour)) +
        drawBank(canvas, floor, colour) +
        times(2 + index, () => drawMushroom(canvas, floor, depth, glow))
      );
    }) +
    times(26, () => {
      const spot: Point = [dice.between(0, width), dice.between(height * 0.25, height * 0.95)];
      const size = dice.between(1, 2.4);
      return circle(spot, size * 5, "url(#glow)", 0.5) + circle(spot, size, glow);
    })
  );
}

/**
 * The trunk runs from 12 below the floor to 5 above the picture, so its top stays out of view.
 * `lean` moves that top sideways and leaves the foot where it is.
 */
function drawTree({ dice, width }: Canvas, floor: number, depth: number, colour: string): string {
  const x = dice.between(-10, width + 10);
  const thick = (5 + 20 * depth) * dice.between(0.7, 1.3);
  const lean = dice.between(-14, 14);
  // One spike: it goes out to `side` and up by four times `thick`, then returns to a point 0.6 of
  // `thick` below its start, which gives it a broad base at the trunk.
  const branch = (side: number, y: number) =>
    `M${n(x + lean * 0.5)} ${n(y)}q${n(side * thick * 2)} ${n(-thick)} ${n(side * thick * 3.5)} ${n(-thick * 4)}` +
    `q${n(-side * thick * 1.2)} ${n(thick * 2.6)} ${n(-side * thick * 3.2)} ${n(thick * 4.6)}z`;
  return (
    `<path fill="${colour}" d="M${n(x - thick)} ${n(floor + 12)}Q${n(x - thick * 0.4)} ${n(floor * 0.6)} ${n(x + lean - thick * 0.4)} -5` +
    `H${n(x + lean + thick * 0.4)}Q${n(x + thick * 0.5)} ${n(floor * 0.6)} ${n(x + thick)} ${n(floor + 12)}Z` +
    `${branch(1, floor * dice.between(0.2, 0.5))}${branch(-1, floor * dice.between(0.15, 0.45))}"/>`
  );
}

function drawBank({ dice, width, height }: Canvas, floor: number, colour: string): string {
  // `T` mirrors the control point, so one half of the bank rises while the other dips. The curve
  // moves by only half of `swing`, at most 11, which keeps the tree feet at floor + 12 covered.
  const swing = dice.between(-22, 22);
  return `<path fill="${colour}" d="M0 ${n(floor)}Q${n(width * 0.3)} ${n(floor - swing)} ${n(width * 0.55)} ${n(floor)}T${n(width)} ${n(floor)}V${n(height)}H0Z"/>`;
}

function drawMushroom({ dice, width }: Canvas, floor: number, depth: number, glow: string): string {
  const size = (4 + 13 * depth) * dice.between(0.6, 1.3);
  const x = dice.between(0, width);
  const y = floor + dice.between(2, 14);
  // The stem ends 1.3 sizes up, inside the cap, whose middle spans about 0.9 to 1.95 sizes, so no
  // gap shows between them.
  return (
    circle([x, y - size], size * 3.4, "url(#glow)", 0.55) +
    `<path fill="${glow}" opacity=".85" d="M${n(x - size * 0.2)} ${n(y)}v${n(-size * 1.3)}h${n(size * 0.4)}v${n(size * 1.3)}z"/>` +
    `<path fill="${glow}" d="M${n(x - size)} ${n(y - size * 1.1)}q${n(size)} ${n(-size * 1.7)} ${n(size * 2)} 0q${n(-size)} ${n(size * 0.4)} ${n(-size * 2)} 0z"/>`
  );
}
