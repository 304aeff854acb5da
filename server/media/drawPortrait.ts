/*
 * Draws a head and shoulders as SVG elements, with every choice taken from the dice. The shapes
 * are laid out in a field of 400 × 400, then scaled to the shorter side of the picture. All
 * choices draw on one sequence of rolls, so their order is part of the result: the same dice give
 * the same face only while that order and the lists stay as they are.
 */
import type { Dice } from "./Dice";
import { box, circle, gradient, mix, type Size } from "./svg";

const BACKDROPS = [
  ["#f6d9c8", "#e98f78"],
  ["#cfe3e6", "#6f9fb3"],
  ["#e4dcf1", "#9c8cc4"],
  ["#f7e7bd", "#dfaa55"],
  ["#d6e6cf", "#7ba37c"],
] as const;
const SKINS = ["#f7d7c0", "#f1c7a6", "#e4b08c", "#c98f6b"];
const HAIRS = ["#1f1a1e", "#33241f", "#4a2f27", "#5c5552"];
const CLOTHES = ["#e24939", "#2f4f6b", "#f4efe6", "#3c5a4a", "#7c4a6b", "#c98a2b"];

/** The hair behind the head and over the forehead, as SVG paths in a field of 400 × 400. */
const HAIRCUTS = [
  {
    back: "M118 190C112 90 288 90 282 190C286 250 292 300 276 330H124C108 300 114 250 118 190Z",
    front:
      "M128 186C126 118 166 100 200 100C236 100 274 118 272 186C256 160 232 146 196 142C176 164 148 172 128 186Z",
  },
  {
    back: "M118 196C108 92 292 92 282 196C288 236 280 262 266 268H134C120 262 112 236 118 196Z",
    front: "M128 190C122 112 278 112 272 190C266 168 260 160 252 156H148C140 160 134 168 128 190Z",
  },
  {
    back: "M200 62A30 30 0 1 1 199 62ZM124 190C116 96 284 96 276 190Z",
    front: "M128 188C124 116 276 116 272 188C258 156 232 138 200 138C168 138 142 156 128 188Z",
  },
  {
    back: "M124 192C114 98 286 98 276 192Z",
    front:
      "M126 192C116 106 172 92 212 94C262 96 282 132 274 192C268 174 262 160 250 148C214 160 172 156 150 148C138 160 132 174 126 192Z",
  },
];

export function drawPortrait(dice: Dice, size: Size): string {
  // A roll added between these would shift all later ones and change existing faces.
  const [light, deep] = dice.pick(BACKDROPS);
  const skin = dice.pick(SKINS);
  const hair = dice.pick(HAIRS);
  const clothes = dice.pick(CLOTHES);
  const { back, front } = dice.pick(HAIRCUTS);
  // Serves the neck and the nose, so both follow the skin.
  const shade = mix(skin, "#8a3d2c", 0.22);

  const field = Math.min(size.width, size.height);
  // Centres the figure and sets it on the lower edge: a size of 400 × 600 gives left 0 and top
  // 200, so the shoulders, which end at 400, reach the bottom.
  const left = (size.width - field) / 2;
  const top = size.height - field;
  // Later elements cover earlier ones: the neck lies over the clothes, the face over the neck, and
  // the front hair over the forehead and brows.
  return (
    gradient("backdrop", [light, deep]) +
    box([0, 0], size, "url(#backdrop)") +
    `<g transform="translate(${left} ${top}) scale(${field / 400})">` +
    circle([200, 200], 168, "#ffffff", 0.22) +
    `<path d="${back}" fill="${hair}"/>` +
    `<path d="M56 400C60 326 128 306 200 306C272 306 340 326 344 400Z" fill="${clothes}"/>` +
    `<path d="M172 250H228V304C228 334 172 334 172 304Z" fill="${shade}"/>` +
    `<path d="M130 182C130 118 270 118 270 182C270 250 236 288 200 288C164 288 130 250 130 182Z" fill="${skin}"/>` +
    drawFeatures(dice, hair, shade) +
    `<path d="${front}" fill="${hair}"/>` +
    "</g>"
  );
}

function drawFeatures(dice: Dice, hair: string, shade: string): string {
  // The depth of the curve's control point. The mouth itself sinks half as far, 4 to 9 units.
  const smile = dice.between(8, 18);
  // The rims share their centres with the eyes. With a radius of 21 they end at 191 and 209, which
  // the bridge of 18 units spans.
  const glasses =
    '<g fill="none" stroke="#3a3338" stroke-width="4"><circle cx="170" cy="204" r="21"/>' +
    '<circle cx="230" cy="204" r="21"/><path d="M191 202q9 -6 18 0"/></g>';
  return (
    circle([154, 232], 13, "#e8735a", 0.28) +
    circle([246, 232], 13, "#e8735a", 0.28) +
    circle([170, 204], 6.5, "#2a2024") +
    circle([230, 204], 6.5, "#2a2024") +
    `<g fill="none" stroke-linecap="round" stroke-width="5"><path d="M156 184q14 -8 27 -1M217 183q13 -7 27 1" stroke="${hair}"/>` +
    `<path d="M200 212q5 14 -3 18" stroke="${shade}"/><path d="M182 250q18 ${smile} 36 0" stroke="#b4473d"/></g>` +
    (dice.chance(0.25) ? glasses : "")
  );
}
