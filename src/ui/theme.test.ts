/*
 * Checks the colours in the style sheets, which it reads as text. One test compares `theme.css`
 * with what `colorScheme` makes of the first seed. The others compute the contrast of text with
 * its ground by the WCAG formula and want at least 4.5. In each pair, index 0 is the light theme
 * and 1 the dark one.
 */
import { readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { colorScheme } from "./colorScheme";
import { colorThemeTypes } from "./theme";

const read = (name: string) => readFileSync(new URL(name, import.meta.url), "utf8");
const sheet = read("theme.css");

it("starts with the colours that the default seed gives", () => {
  const colours = colorScheme(colorThemeTypes[0].color);
  for (const [name, colour] of Object.entries(colours))
    expect(sheet).toContain(`${name}: ${colour};`);
});

const GROUNDS = ["--surface", "--ground", "--fill", "--warm", "--page"];

/**
 * Throws if the token isn't written as a `light-dark()` pair of six-digit colours.
 */
function pair(token: string): [string, string] {
  const [, light, dark] = sheet.match(`${token}: light-dark\\((#\\w{6}), (#\\w{6})\\)`)!;
  return [light!, dark!];
}

function partsOf(colour: string): number[] {
  // "#f28291" gives 242, 130 and 145.
  return [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16));
}

function luminance(colour: string): number {
  const [red, green, blue] = partsOf(colour)
    .map((part) => part / 255)
    .map((part) => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!;
}

function contrast(...colours: [string, string]): number {
  // Sorted, so the order of the arguments doesn't matter. Black and white give 1.05 / 0.05 = 21.
  const [dark, bright] = colours.map(luminance).toSorted((a, b) => a - b);
  return (bright! + 0.05) / (dark! + 0.05);
}

/**
 * Lays `colour` over `ground` with the opacity `share`: white on black at 0.14 gives 35.7 per
 * part, rounded to 36, so "#242424".
 */
function tint(colour: string, ground: string, share: number): string {
  const below = partsOf(ground);
  const mixed = partsOf(colour).map((part, at) => part * share + below[at]! * (1 - share));
  return `#${mixed.map((part) => Math.round(part).toString(16).padStart(2, "0")).join("")}`;
}

it.each(["--text", "--text-strong", "--text-quiet", "--text-error", "--accent-text", "--link"])(
  "lets %s be read on every ground, in both themes",
  (text) => {
    for (const ground of GROUNDS)
      for (const theme of [0, 1])
        expect(contrast(pair(text)[theme]!, pair(ground)[theme]!), ground).toBeGreaterThanOrEqual(
          4.5,
        );
  },
);

it("lets white be read on the accent, and the accent's text on its tints", () => {
  const [, accent] = sheet.match(/--accent: (#\w{6})/)!;
  expect(contrast("#ffffff", accent!)).toBeGreaterThanOrEqual(4.5);
  for (const ground of GROUNDS)
    for (const theme of [0, 1]) {
      const tinted = tint(accent!, pair(ground)[theme]!, 0.14);
      expect(contrast(pair("--accent-text")[theme]!, tinted), ground).toBeGreaterThanOrEqual(4.5);
    }
});

it("lets quiet text and errors be read on the gradient of secondary pages", () => {
  // Relies on the order in the sheet: the quiet text's pair first, then the error's, then the
  // grounds.
  const [quiet, error, ...grounds] = [
    ...read("DefaultGradientBackground.module.css").matchAll(/light-dark\((#\w{6}), (#\w{6})\)/g),
  ].map(([, light, dark]) => [light!, dark!]);
  // With no grounds found, the loops below would pass without checking anything.
  expect(grounds).toHaveLength(2);
  for (const ground of grounds)
    for (const text of [quiet!, error!])
      for (const theme of [0, 1])
        expect(contrast(text[theme]!, ground[theme]!)).toBeGreaterThanOrEqual(4.5);
});
