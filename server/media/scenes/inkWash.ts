/*
 * Paints a landscape in one ink on paper: a red sun, four ridges, streaks of water, a boat and
 * reeds, then a small red seal near the lower right corner. Depth comes from opacity and order, as
 * the farther ridges are fainter and the nearer ones are painted over them.
 */
import { box, circle, ground, n, type Point, times } from "../svg";
import { type Canvas, rollingLine } from "./Canvas";

const PAPERS = ["#f4efe3", "#efe9da", "#eef0ea"];
const INKS = ["#2b3a3c", "#33404f", "#3b4a3f"];

export function drawInkWash(canvas: Canvas): string {
  const { dice, width, height } = canvas;
  const ink = dice.pick(INKS);
  const ridges = 4;
  const boat: Point = [width * dice.between(0.25, 0.7), height * 0.84];
  return (
    box([0, 0], canvas, dice.pick(PAPERS)) +
    circle([width * dice.between(0.2, 0.8), height * 0.17], 27, "#c8452f", 0.82) +
    times(ridges, (index) => {
      const level = height * (0.36 + index * 0.11);
      // The opacity differs per ridge, so each needs a gradient with its own id. `n` rounds the
      // values to 0.2, 0.4, 0.6 and 0.8. The ink is gone three quarters of the way down, so the
      // flat lower edge made by `ground` stays unseen.
      const fade = `<linearGradient id="ink${index}" x2="0" y2="1"><stop stop-color="${ink}" stop-opacity="${n(0.22 + 0.2 * index)}"/><stop offset=".75" stop-color="${ink}" stop-opacity="0"/></linearGradient>`;
      const line = rollingLine(dice, width, level, height * (0.1 - index * 0.012));
      return fade + ground(line, level + height * 0.3, `url(#ink${index})`);
    }) +
    times(7, (index) => {
      const y = height * 0.8 + index * 11;
      const x = dice.between(0, width * 0.7);
      return box([x, y], { width: dice.between(40, 150), height: 1 }, ink, 0.2);
    }) +
    drawBoat(boat, ink) +
    drawReeds(canvas, ink) +
    `<g transform="translate(${n(width - 52)} ${n(height - 62)})">${box([0, 0], { width: 24, height: 30 }, "#b8392c", 0.9)}` +
    `<path stroke="#f4efe3" stroke-width="2" fill="none" d="M6 7h12M6 13h12M12 7v17M7 18v6h11v-6"/></g>`
  );
}

function drawBoat([x, y]: Point, ink: string): string {
  return (
    `<path fill="${ink}" d="M${n(x - 34)} ${n(y - 5)}q34 16 70 -2q-12 16 -34 16t-36 -14z"/>` +
    `<path fill="${ink}" opacity=".75" d="M${n(x - 12)} ${n(y + 2)}q10 -18 26 0z"/>` +
    `<path stroke="${ink}" stroke-width="1.5" d="M${n(x + 24)} ${n(y - 32)}l-9 42"/>` +
    `<path fill="${ink}" d="M${n(x + 14)} ${n(y - 22)}l9 -6l9 6zm4 0h9l2 21h-13z"/>`
  );
}

function drawReeds({ dice, width, height }: Canvas, ink: string): string {
  // The reeds root in one of two strips, from 0 to 0.3 or from 0.62 to 0.92 of the width.
  const left = dice.chance(0.5) ? 0 : width * 0.62;
  const blades = times(16, () => {
    const x = left + dice.between(0, width * 0.3);
    const lean = dice.between(-26, 34);
    return `M${n(x)} ${n(height)}q${n(lean * 0.2)} -50 ${n(lean)} ${n(-dice.between(60, 120))}q${n(-lean * 0.5)} 50 ${n(4 - lean)} ${n(60)}z`;
  });
  // All blades share one path, so the opacity applies once and they don't get darker where they
  // cross.
  return `<path fill="${ink}" opacity=".7" d="${blades}"/>`;
}
