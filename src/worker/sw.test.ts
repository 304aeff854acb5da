/*
 * Checks that loading the worker's main script restores a browser function that was removed
 * beforehand.
 */
import { afterEach, expect, it, vi } from "vitest";

vi.hoisted(() => Object.assign(globalThis, { BUILD: "1" }));

/**
 * Kept to undo the deletion after the test.
 */
const { canParse } = URL;
afterEach(() => {
  URL.canParse = canParse;
  vi.unstubAllGlobals();
});

it("adds missing browser functions to the worker, without which no picture would load", async () => {
  vi.stubGlobal("addEventListener", vi.fn());
  Reflect.deleteProperty(URL, "canParse");
  await import("./sw");
  expect(URL.canParse("https://pictures.test/1.png")).toBe(true);
});
