/*
 * Paints a vase of flowers and four fruits on a table in front of a wall. Vase, blooms and fruits
 * scale with `size` and are placed from `x` and `foot`. The stems are painted before the vase,
 * which hides their lower ends, and the fruits come last, in front of it. Each flower is a stem
 * and then a bloom, both given the same `tip`.
 */
import { box, circle, gradient, mix, n, type Point, times } from "../svg";
import type { Canvas } from "./Canvas";

const LOOKS = [
  {
    wall: ["#e9d8c0", "#d9b592"],
    table: "#a9583a",
    vase: "#f4ecdf",
    bloom: ["#d9543f", "#eda03f"],
  },
  {
    wall: ["#b9cdbf", "#8fb0a0"],
    table: "#f0dfc4",
    vase: "#35605a",
    bloom: ["#f4b8a8", "#fff3e0"],
  },
  {
    wall: ["#27435c", "#1a2c44"],
    table: "#d9954a",
    vase: "#e9e2d2",
    bloom: ["#f6c945", "#f08a4b"],
  },
  {
    wall: ["#f3c9bb", "#e59a8c"],
    table: "#7c3f4f",
    vase: "#fbeee2",
    bloom: ["#ffffff", "#f3d06a"],
  },
];
const FRUITS = ["#e2683a", "#f0a93a", "#c9403a", "#8fa848"];

export function drawStillLife(canvas: Canvas): string {
  const { dice, width, height } = canvas;
  const { wall, table, vase, bloom } = dice.pick(LOOKS);
  const edge = height * 0.74;
  const x = width * dice.between(0.4, 0.6);
  // The tighter of the two limits decides, so the arrangement suits tall and broad canvases: 1080
  // by 1920 gives 1080, and 1920 by 1080 gives 972.
  const size = Math.min(width, height * 0.9);
  const foot = edge + size * 0.06;
  // The 0.34 is also the vase's height in the call of `drawVase` below. Both must change together,
  // or the stems no longer start just inside the rim.
  const mouth = foot - size * 0.34;
  const stems = Math.round(dice.between(6, 10));
  return (
    gradient("wall", wall) +
    box([0, 0], canvas, "url(#wall)") +
    circle(
      [x + width * dice.between(-0.2, 0.2), height * 0.36],
      size * 0.36,
      mix(wall[0]!, "#ffffff", 0.35),
    ) +
    box([0, edge], { width, height: height - edge }, table) +
    `<path fill="#000" opacity=".14" d="M${n(x)} ${n(foot)}l${n(size * 0.55)} ${n(size * 0.1)}h${n(-size * 0.5)}z"/>` +
    times(stems, (index) => {
      // Spreads the stems over 1.05 radians, about 60 degrees, to each side, where 0 points
      // straight up. With 7 stems the angles go from -0.9 to 0.9 in steps of 0.3, before the
      // random shift of up to 0.1.
      const turn = -1.05 + (2.1 * (index + 0.5)) / stems + dice.between(-0.1, 0.1);
      const length = size * dice.between(0.28, 0.46);
      const tip: Point = [x + Math.sin(turn) * length, mouth - Math.cos(turn) * length];
      return (
        drawStem([x, mouth + 8], tip) +
        drawBloom(canvas, tip, size * dice.between(0.045, 0.075), bloom)
      );
    }) +
    drawVase([x, foot], size * 0.34, vase) +
    times(4, (index) => {
      const radius = size * dice.between(0.05, 0.07);
      // Even fruits go left and odd ones right, each further out than the last: 0.2, 0.28, 0.36
      // and 0.44 of `size`.
      const side = index % 2 ? 1 : -1;
      const spot: Point = [
        x + side * size * (0.2 + 0.08 * index),
        foot + size * 0.03 * (index % 3),
      ];
      return drawFruit(spot, radius, dice.pick(FRUITS));
    })
  );
}

function drawStem([x, y]: Point, [tipX, tipY]: Point): string {
  // This control point lies a quarter of the way across but 0.6 of the way up, so the stem leaves
  // the vase steeply and bends outwards later.
  const bend: Point = [x + (tipX - x) * 0.25, y + (tipY - y) * 0.6];
  const leaf = `M${n(bend[0])} ${n(bend[1])}q${n((tipX - x) * 0.5 + 10)} -6 ${n((tipX - x) * 0.6)} -34q-22 8 ${n(-(tipX - x) * 0.6)} 34z`;
  return (
    `<path fill="none" stroke="#4d6b45" stroke-width="3" d="M${n(x)} ${n(y)}Q${n(bend[0])} ${n(bend[1])} ${n(tipX)} ${n(tipY)}"/>` +
    `<path fill="#5f8052" d="${leaf}"/>`
  );
}

function drawBloom(
  { dice }: Canvas,
  [x, y]: Point,
  radius: number,
  colours: readonly string[],
): string {
  const colour = dice.pick(colours);
  const petals = dice.pick([5, 6, 8]);
  return (
    times(petals, (index) => {
      const turn = (index * 2 * Math.PI) / petals;
      const spot: Point = [x + Math.cos(turn) * radius * 0.75, y + Math.sin(turn) * radius * 0.75];
      // Three shades in turn keep neighbouring petals distinct. That holds for 5, 6 and 8 petals;
      // with 7, two equal shades would meet where the ring closes.
      return circle(spot, radius * 0.62, mix(colour, "#8a3d2c", (index % 3) * 0.07));
    }) + circle([x, y], radius * 0.42, mix(colour, "#5a3420", 0.55))
  );
}

function drawVase([x, y]: Point, height: number, colour: string): string {
  const [neck, belly] = [height * 0.16, height * 0.42];
  // One side from the rim to the foot, where -1 or 1 as `side` mirrors it. `S` carries the curve
  // on through the belly without a kink.
  const half = (side: number) =>
    `C${n(x + side * neck)} ${n(y - height * 0.7)} ${n(x + side * belly)} ${n(y - height * 0.6)} ${n(x + side * belly)} ${n(y - height * 0.32)}` +
    `S${n(x + side * neck * 1.6)} ${n(y)} ${n(x + side * neck * 1.3)} ${n(y)}`;
  // Closes one half along the middle line, so that the right half can have a darker tone as its
  // shade.
  const outline = (side: number) =>
    `M${n(x)} ${n(y - height)}H${n(x + side * neck)}${half(side)}H${n(x)}Z`;
  return (
    `<path fill="${colour}" d="${outline(-1)}"/>` +
    `<path fill="${mix(colour, "#3a2420", 0.16)}" d="${outline(1)}"/>`
  );
}

function drawFruit([x, y]: Point, radius: number, colour: string): string {
  // The ellipse names no fill and so gets SVG's default black. The crescent lies between the
  // fruit's right edge and a flatter arc of 1.5 times the radius, which leaves it about 0.62 of
  // the radius wide.
  return (
    `<ellipse cx="${n(x + radius * 0.4)}" cy="${n(y + radius * 0.95)}" rx="${n(radius * 1.3)}" ry="${n(radius * 0.22)}" opacity=".16"/>` +
    circle([x, y], radius, colour) +
    `<path fill="#3a1a10" opacity=".14" d="M${n(x)} ${n(y - radius)}a${n(radius)} ${n(radius)} 0 0 1 0 ${n(radius * 2)}a${n(radius * 1.5)} ${n(radius * 1.5)} 0 0 0 0 ${n(-radius * 2)}z"/>` +
    `<path fill="#4d6b45" d="M${n(x)} ${n(y - radius)}q${n(radius * 0.7)} ${n(-radius * 0.8)} ${n(radius * 1.1)} ${n(-radius * 0.2)}q${n(-radius * 0.6)} ${n(radius * 0.4)} ${n(-radius * 1.1)} ${n(radius * 0.2)}z"/>`
  );
}
