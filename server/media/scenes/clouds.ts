/*
 * Draws a sun and five clouds from back to front, with a balloon behind each of the first four.
 * Nearer clouds sit lower, grow and lose the tint of the sky. Later SVG elements cover earlier
 * ones, so a cloud can hide the balloons painted before it.
 */
import { box, circle, gradient, mix, n, type Point, times } from "../svg";
import { type Canvas, halo } from "./Canvas";

const LOOKS = [
  { sky: ["#5f9fd0", "#a9d3e6", "#f9e6cf"], cloud: "#ffffff", shade: "#b9cfe0" },
  { sky: ["#6a6fb8", "#e59ab0", "#ffd9b0"], cloud: "#fff0e6", shade: "#d9a3b8" },
  { sky: ["#f0a87a", "#f8cf9a", "#fdf0d0"], cloud: "#fffaf0", shade: "#eab58f" },
];
const BALLOONS = ["#e2543f", "#f0b43a", "#3f8f86", "#3f6fb0"];

export function drawClouds(canvas: Canvas): string {
  const { dice, width, height } = canvas;
  const { sky, cloud, shade } = dice.pick(LOOKS);
  const sun: Point = [width * dice.between(0.2, 0.8), height * 0.2];
  return (
    gradient("sky", sky) +
    halo("glow", "#fffbe8") +
    box([0, 0], canvas, "url(#sky)") +
    circle(sun, 120, "url(#glow)") +
    circle(sun, 26, "#fffbe8") +
    times(5, (index) => {
      // Goes from 0 at the back to 1 in front: the cloud sizes are 60, 80, 100, 120 and 140, and
      // the share of the lowest sky colour falls from 0.4 to 0.
      const depth = index / 4;
      const middle: Point = [width * dice.between(0, 1), height * (0.42 + 0.14 * index)];
      const balloon: Point = [width * dice.between(0.12, 0.88), middle[1] - height * 0.17];
      return (
        (index < 4 ? drawBalloon(balloon, 10 + 11 * depth, dice.pick(BALLOONS)) : "") +
        drawCloud(canvas, middle, 60 + 80 * depth, mix(cloud, sky[2]!, 0.4 * (1 - depth)), shade)
      );
    })
  );
}

function drawCloud(
  { dice }: Canvas,
  [x, y]: Point,
  size: number,
  light: string,
  shade: string,
): string {
  // The puffs are settled before painting because both passes below need the same spots. The
  // cosine shapes a dome: at size 100 the middle puff rises by 18.6 to 62, the outermost by 10.5
  // at most.
  const puffs = Array.from({ length: 13 }, (_, index) => {
    const across = (index / 6 - 1) * size * 1.7;
    const tall = Math.cos((across / size / 1.7) * 1.4) * size * 0.62;
    const spot: Point = [x + across, y - tall * dice.between(0.3, 1)];
    return { spot, radius: size * dice.between(0.3, 0.52) };
  });
  const base = `<rect x="${n(x - size * 2)}" y="${n(y - size * 0.12)}" width="${n(size * 4)}" height="${n(size * 0.5)}" rx="${n(size * 0.25)}" fill="${shade}"/>`;
  // The shaded copies of all puffs come before the light ones. Painted pair by pair, the shade of
  // one puff would cover its neighbour's light.
  return (
    base +
    puffs
      .map(({ spot, radius }) => circle([spot[0] + 3, spot[1] + radius * 0.25], radius, shade))
      .join("") +
    puffs.map(({ spot, radius }) => circle(spot, radius * 0.92, light)).join("")
  );
}

function drawBalloon([x, y]: Point, size: number, colour: string): string {
  // Top and bottom stay in place while `half` sets the width, so the three nested skins below look
  // like vertical stripes that meet at both ends.
  const skin = (half: number) =>
    `M${n(x)} ${n(y + size * 1.5)}C${n(x - half * 1.5)} ${n(y + size * 0.4)} ${n(x - half * 1.4)} ${n(y - size)} ${n(x)} ${n(y - size)}` +
    `S${n(x + half * 1.5)} ${n(y + size * 0.4)} ${n(x)} ${n(y + size * 1.5)}Z`;
  return (
    `<path fill="${colour}" d="${skin(size)}"/><path fill="#fff6e6" opacity=".85" d="${skin(size * 0.55)}"/>` +
    `<path fill="${colour}" d="${skin(size * 0.22)}"/>` +
    box([x - size * 0.2, y + size * 1.75], { width: size * 0.4, height: size * 0.3 }, "#6b4226")
  );
}
