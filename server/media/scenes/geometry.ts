/*
 * Fills a sheet of paper with a centred grid of square cells, each holding one simple shape in a
 * random colour and quarter turn. A shape draws itself around 0, 0 from half the side of a cell,
 * and the grid then moves and rotates it into place, so a turn does not take it out of its cell.
 */
import { box, circle, n, type Point, times } from "../svg";
import type { Canvas } from "./Canvas";

const INKS = [
  ["#f3eadb", "#1f3f6e", "#e2603a", "#f2b544", "#8fb3c9"],
  ["#efe3d0", "#2f5d50", "#d98a3a", "#c9432f", "#a9c2a0"],
  ["#1d2440", "#f0d9b0", "#e8694a", "#5f86c9", "#f3b84a"],
  ["#f6d9cf", "#8a2f4a", "#ef8a62", "#f7efe2", "#4f7f8a"],
] as const;

export function drawGeometry(canvas: Canvas): string {
  const { dice, width, height } = canvas;
  const [paper, ...inks] = dice.pick(INKS);
  const margin = 26;
  const columns = dice.pick([3, 4]);
  const cell = (width - 2 * margin) / columns;
  // On 1080 by 1920 with 3 columns a cell measures 342.7, so 5 rows fit and `top` becomes 103.3. A
  // canvas too low for one row gets bare paper.
  const rows = Math.floor((height - 2 * margin) / cell);
  const top = (height - rows * cell) / 2;
  return (
    box([0, 0], canvas, paper) +
    times(columns * rows, (index) => {
      const corner: Point = [
        margin + (index % columns) * cell,
        top + Math.floor(index / columns) * cell,
      ];
      const [back, front] = [dice.pick(inks), dice.pick(inks)];
      // The extra 0.3 makes neighbouring grounds overlap, so that rounded coordinates leave no
      // hairline between them.
      const ground = dice.chance(0.55)
        ? box(corner, { width: cell + 0.3, height: cell + 0.3 }, back)
        : "";
      // A shape in the colour of its own ground would vanish, so it takes the paper's colour
      // instead.
      const ink = back === front && ground ? paper : front;
      const turn = 90 * Math.floor(dice.between(0, 4));
      const [x, y] = corner.map((edge) => edge + cell / 2) as [number, number];
      return `${ground}<g transform="translate(${n(x)} ${n(y)}) rotate(${turn})">${dice.pick(SHAPES)(cell / 2, ink)}</g>`;
    })
  );
}

const SHAPES: readonly ((half: number, ink: string) => string)[] = [
  (half, ink) => circle([0, 0], half * 0.94, ink),
  (half, ink) => quarter(half, half * 2, ink),
  (half, ink) => quarter(half, half * 2, ink) + quarter(half, half, "#ffffff", 0.55),
  (half, ink) =>
    `<path fill="${ink}" d="M${n(-half)} 0a${n(half)} ${n(half)} 0 0 1 ${n(half * 2)} 0z"/>`,
  (half, ink) =>
    times(4, (index) =>
      box([-half, -half + index * half * 0.5], { width: half * 2, height: half * 0.25 }, ink),
    ),
  (half, ink) =>
    times(3, (index) => {
      // The arcs share a corner of the cell as their centre. The widest reaches 1.8 + 0.12 times
      // `half` with its stroke, still within the cell's 2.
      const radius = half * (1.8 - index * 0.55);
      return `<path fill="none" stroke="${ink}" stroke-width="${n(half * 0.24)}" d="M${n(-half)} ${n(-half + radius)}A${n(radius)} ${n(radius)} 0 0 0 ${n(-half + radius)} ${n(-half)}"/>`;
    }),
];

const quarter = (half: number, radius: number, ink: string, opacity = 1) =>
  `<path fill="${ink}" opacity="${opacity}" d="M${n(-half)} ${n(-half)}h${n(radius)}a${n(radius)} ${n(radius)} 0 0 1 ${n(-radius)} ${n(radius)}z"/>`;
