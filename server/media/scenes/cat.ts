/*
 * Draws a sitting cat on a roof in front of a big moon, as one string of SVG elements. Later
 * elements cover earlier ones, so the order runs from the sky and the stars through the moon to
 * the roof and the cat. The cat and the roof share a colour and merge into one silhouette.
 */
import { box, circle, gradient, n, times } from "../svg";
import { type Canvas, halo, stars } from "./Canvas";

const LOOKS = [
  { sky: ["#1b2a5a", "#5a5aa0", "#e79a8a"], moon: "#ffe9b8", roof: "#141a36" },
  { sky: ["#0f3a48", "#2f8a88", "#f0d9a0"], moon: "#fff6dc", roof: "#082028" },
  { sky: ["#5a1f3a", "#d9604a", "#f9c27a"], moon: "#fff0cf", roof: "#2a0f1f" },
];

export function drawCat(canvas: Canvas): string {
  const { dice, width, height } = canvas;
  const { sky, moon, roof } = dice.pick(LOOKS);
  const x = width * dice.between(0.38, 0.62);
  // The roof's curve peaks at ridge + 6 in the middle, so the cat's lower edge at ridge + 8 sinks
  // slightly into it.
  const ridge = height * 0.76;
  const size = 1.35;
  return (
    gradient("sky", sky) +
    halo("glow", moon) +
    box([0, 0], canvas, "url(#sky)") +
    stars(canvas, moon, 70) +
    circle([x, height * 0.48], width * 0.6, "url(#glow)", 0.7) +
    circle([x, height * 0.48], width * 0.31, moon) +
    `<path fill="${roof}" d="M0 ${n(ridge + 24)}Q${n(width / 2)} ${n(ridge - 12)} ${n(width)} ${n(ridge + 24)}V${n(height)}H0Z"/>` +
    times(15, (index) => {
      // The lines fan out from the middle: on a width of 1080 the first runs from x 36 down to x
      // -266.4.
      const at = (width * (index + 0.5)) / 15;
      return `<path fill="none" stroke="${moon}" opacity=".13" stroke-width="2" d="M${n(at)} ${n(ridge + 14)}L${n(width / 2 + (at - width / 2) * 1.6)} ${n(height)}"/>`;
    }) +
    `<g fill="${roof}" transform="translate(${n(x)} ${n(ridge + 8)}) scale(${dice.chance(0.5) ? size : -size} ${size})">${CAT}</g>`
  );
}

/** A sitting cat. The point 0, 0 is the middle of its lower edge. */
const CAT =
  '<path d="M-34 0C-46 -34 -34 -66 -20 -84C-30 -92 -32 -108 -27 -128L-12 -116Q0 -121 12 -116L27 -128C32 -108 30 -92 20 -84C34 -66 46 -34 34 0Z"/>' +
  '<path d="M26 -4C58 2 74 -14 66 -34C62 -46 50 -42 53 -33C58 -20 46 -12 28 -16Z"/>';
