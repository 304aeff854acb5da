/*
 * Draws a ringed planet in a starry sky above two ridges, with a small lit door on the land. Globe
 * and ring are drawn around 0, 0 inside one group, which moves and tilts them together. Everything
 * is painted from back to front.
 */
import { box, circle, gradient, ground, n, type Point } from "../svg";
import { type Canvas, halo, rollingLine, stars } from "./Canvas";

const LOOKS = [
  {
    sky: ["#0f1030", "#3a2a6b", "#b3548a"],
    globe: ["#ffd9a0", "#e8694a", "#6a2a5a"],
    land: ["#7a3a6a", "#2a1440"],
  },
  {
    sky: ["#07192b", "#14506b", "#6fc0b0"],
    globe: ["#f7f0d0", "#7fc9b8", "#1f5a78"],
    land: ["#1f6a70", "#062230"],
  },
  {
    sky: ["#2a1020", "#8a2f3a", "#f0a060"],
    globe: ["#fff0cf", "#f0b45a", "#a8432f"],
    land: ["#a8482f", "#2f0f1a"],
  },
];

export function drawPlanet(canvas: Canvas): string {
  const { dice, width, height } = canvas;
  const { sky, globe, land } = dice.pick(LOOKS);
  const radius = width * dice.between(0.24, 0.36);
  const [x, y]: Point = [width * dice.between(0.35, 0.7), height * 0.34];
  // Half an ellipse from left to right, with the arc's sweep flag choosing the side. "1" goes over
  // the top and is painted before the globe, "0" passes below and is painted after it, so the ring
  // seems to run around the planet.
  const ring = (half: string) =>
    `<path fill="none" stroke="${globe[0]}" stroke-width="7" opacity=".75" d="M${n(-radius * 1.7)} 0A${n(radius * 1.7)} ${n(radius * 0.36)} 0 0 ${half} ${n(radius * 1.7)} 0"/>`;
  const tilt = `<g transform="translate(${n(x)} ${n(y)}) rotate(${n(dice.between(-24, 24))})">`;
  // The door reaches 7 to each side of this point. It comes last, so neither ridge can cover it.
  const door: Point = [width * dice.between(0.2, 0.8), height * 0.83];
  return (
    gradient("sky", sky) +
    gradient("globe", globe) +
    halo("glow", globe[0]!) +
    box([0, 0], canvas, "url(#sky)") +
    stars(canvas, "#ffffff", 90) +
    circle([x, y], radius * 1.8, "url(#glow)", 0.4) +
    `${tilt}${ring("1")}${circle([0, 0], radius, "url(#globe)")}${ring("0")}</g>` +
    circle([width * 0.14, height * 0.14], 11, globe[0]!, 0.9) +
    ground(rollingLine(dice, width, height * 0.74, 26), height, land[0]!) +
    ground(rollingLine(dice, width, height * 0.86, 18), height, land[1]!) +
    circle(door, 44, "url(#glow)", 0.9) +
    box([door[0] - 7, door[1] - 14], { width: 14, height: 24 }, "#fff2c4")
  );
}
