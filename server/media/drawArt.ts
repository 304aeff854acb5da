import { Dice } from "./Dice";
import { drawPortrait } from "./drawPortrait";
import { drawScenery } from "./drawScenery";
import { n, type Size } from "./svg";

/** How long the shorter side is in the drawing's own units, whatever the size in pixels. */
const SHORT_SIDE = 400;

/** Draws one picture per text, the same each time. Texts that start with "face" or "person" give a portrait. */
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
