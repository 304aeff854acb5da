/*
 * Draws a view of the sea through an arched window, seen from inside a room. The `arch` path
 * serves twice, as the clip for the view and as the frame painted over the cut edge. The order is
 * wall and floor, then the clipped view, then the frame, the sill and the pot that stands in front
 * of them.
 */
import { box, circle, gradient, ground, mix, n, type Point, times } from "../svg";
import { type Canvas, rollingLine } from "./Canvas";

const LOOKS = [
  { wall: "#e8b08a", sky: ["#7fc4d9", "#e6f2ea"], sea: "#2f7f9f", tree: "#2f5a48" },
  { wall: "#dfd3bd", sky: ["#f2a07a", "#fbe3b8"], sea: "#a8566a", tree: "#4a2f45" },
  { wall: "#7f9fae", sky: ["#f6c9b8", "#fdf0dc"], sea: "#5f86a8", tree: "#2f4a5f" },
];

export function drawWindow(canvas: Canvas): string {
  const { dice, width, height } = canvas;
  const { wall, sky, sea, tree } = dice.pick(LOOKS);
  const half = width * dice.between(0.24, 0.3);
  const x = width * dice.between(0.42, 0.58);
  const [top, sill] = [height * 0.14, height * 0.68];
  // The half circle has `half` as its radius, so it peaks exactly at `top`. The sides run straight
  // down only while top + half lies above the sill: on 1920 by 1080 that is 727 at most against
  // 734.
  const arch = `M${n(x - half)} ${n(sill)}V${n(top + half)}a${n(half)} ${n(half)} 0 0 1 ${n(half * 2)} 0V${n(sill)}z`;
  // The sun's centre lies 40 above this line and its radius is 24, so it clears the water by 16.
  const horizon = height * 0.47;
  return (
    gradient("sky", sky) +
    `<clipPath id="arch"><path d="${arch}"/></clipPath>` +
    box([0, 0], canvas, wall) +
    box([0, height * 0.86], { width, height: height * 0.14 }, mix(wall, "#4a2a20", 0.3)) +
    `<path fill="#fff4d8" opacity=".4" d="M${n(x - half * 0.4)} ${n(height * 0.76)}h${n(half * 1.7)}l${n(half * 0.9)} ${n(height * 0.24)}h${n(-half * 2)}z"/>` +
    `<g clip-path="url(#arch)">${box([0, 0], canvas, "url(#sky)")}` +
    circle([x + half * dice.between(-0.4, 0.4), horizon - 40], 24, "#fffaf0") +
    box([0, horizon], { width, height }, sea) +
    times(9, (index) =>
      box(
        [x + dice.between(-half, half * 0.5), horizon + 8 + index * 9],
        { width: 40, height: 1.6 },
        "#ffffff",
        0.45,
      ),
    ) +
    ground(rollingLine(dice, width, sill - 30, 12), height, mix(tree, sea, 0.3)) +
    times(3, (index) =>
      drawCypress([x - half * 0.75 + index * half * 0.36, sill], 60 + 36 * index, tree),
    ) +
    "</g>" +
    `<path fill="none" stroke="#fff8ea" stroke-width="9" d="${arch}"/>` +
    box([x - half - 16, sill], { width: half * 2 + 32, height: 13 }, "#fff8ea") +
    drawPot(canvas, [x + half * 0.55, sill])
  );
}

/**
 * Each side bulges by a tenth of `tall`, so a tree of 132 is about 26 wide.
 */
const drawCypress = ([x, y]: Point, tall: number, colour: string) =>
  `<path fill="${colour}" d="M${n(x)} ${n(y)}q${n(-tall * 0.2)} ${n(-tall * 0.5)} 0 ${n(-tall)}q${n(tall * 0.2)} ${n(tall * 0.5)} 0 ${n(tall)}z"/>`;

function drawPot({ dice }: Canvas, [x, y]: Point): string {
  const leaves = times(9, (index) => {
    // The leaves fan out from -32 to 32. The middle one rises about 46 and the outermost about 22.
    const [across, up] = [(index - 4) * 8, 46 - Math.abs(index - 4) * 6 + dice.between(-4, 4)];
    // The leaves start 3 below the pot's rim, and the pot is painted after them to hide that. The
    // fixed 5 and 6 give the middle leaf its width, as `across` is 0 there.
    return `M${n(x)} ${n(y - 24)}q${n(across * 0.2 - 5)} ${n(-up * 0.6)} ${n(across)} ${n(-up)}q${n(6 - across * 0.2)} ${n(up * 0.5)} ${n(-across)} ${n(up)}z`;
  });
  return (
    `<path fill="#4f7f58" d="${leaves}"/>` +
    `<path fill="#c9603f" d="M${n(x - 17)} ${n(y - 27)}h34l-5 27h-24z"/>`
  );
}
