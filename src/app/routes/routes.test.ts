/*
 * Compares the double-quoted texts that begin with a slash in both files, repeats included,
 * whatever their order.
 */
import { readFileSync } from "node:fs";
import { expect, it } from "vitest";

const namesIn = (file: string) =>
  Array.from(readFileSync(file, "utf8").matchAll(/"(\/[^"]*)"/g), ([, name]) => name).toSorted();

it("has a browser test for each route", () => {
  expect(namesIn("e2e/routes.spec.ts")).toEqual(namesIn("src/app/routes/routes.tsx"));
});
