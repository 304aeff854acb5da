import { Dice } from "./Dice";
import { drawPortrait } from "./drawPortrait";
import { drawScenery } from "./drawScenery";
import { n, type Size } from "./svg";

/** How long the shorter side is in the drawing's own units, whatever the size in pixels. */
const SHORT_SIDE = 400;

/** Draws the same picture each time for the same text and size. */
export function drawArt(text: string, { width, height }: Size): string {
  const scale = SHORT_SIDE / Math.min(width, height);
  const field = { width: width * scale, height: height * scale };
  const dice = new Dice(text);
  const isPerson = /^(face|person)/.test(text);
  const drawing = isPerson ? drawPortrait(dice, field) : drawScenery(text, dice, field);
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" ` +
    `viewBox="0 0 ${n(field.width)} ${n(field.height)}">${drawing}</svg>`
  );
}
