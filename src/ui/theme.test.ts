import { readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { colorScheme } from "./colorScheme";
import { colorThemeTypes } from "./theme";

const sheet = readFileSync(new URL("theme.css", import.meta.url), "utf8");

it("starts with the colours that the default seed gives", () => {
  const colours = colorScheme(colorThemeTypes[0].color);
  for (const [name, colour] of Object.entries(colours))
    expect(sheet).toContain(`${name}: ${colour};`);
});

/** A token's colours in the light and the dark theme. */
function pair(token: string): [string, string] {
  const [, light, dark] = sheet.match(`${token}: light-dark\\((#\\w{6}), (#\\w{6})\\)`)!;
  return [light!, dark!];
}

function luminance(colour: string): number {
  const [red, green, blue] = [1, 3, 5]
    .map((at) => Number.parseInt(colour.slice(at, at + 2), 16) / 255)
    .map((part) => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!;
}

it.each(["--text", "--text-strong", "--text-quiet", "--text-error", "--accent-text", "--link"])(
  "lets %s be read on every ground, in both themes",
  (text) => {
    for (const ground of ["--surface", "--ground", "--fill", "--warm", "--page"])
      for (const theme of [0, 1]) {
        const [dark, bright] = [text, ground]
          .map((token) => luminance(pair(token)[theme]!))
          .toSorted((a, b) => a - b);
        expect((bright! + 0.05) / (dark! + 0.05), ground).toBeGreaterThanOrEqual(4.5);
      }
  },
);
