import { readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { colorScheme } from "./colorScheme";
import { colorThemeTypes, primaryCtaWithOpacity } from "./theme";

const sheet = readFileSync(new URL("theme.css", import.meta.url), "utf8");

it("starts with the colours that the default seed gives", () => {
  const colours = colorScheme(colorThemeTypes[0].color, false);
  for (const [name, colour] of Object.entries(colours))
    expect(sheet).toContain(`${name}: ${colour};`);
});

it("keeps the main buttons' opacity within bounds", () => {
  expect(primaryCtaWithOpacity(1.5)).toBe(primaryCtaWithOpacity(1));
  expect(primaryCtaWithOpacity(-1)).toContain("rgb(197 47 32 / 0) 0%");
});
