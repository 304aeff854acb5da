import { afterEach, expect, it, vi } from "vitest";

vi.hoisted(() => Object.assign(globalThis, { BUILD: "1" }));

const { canParse } = URL;
afterEach(() => {
  URL.canParse = canParse;
  vi.unstubAllGlobals();
});

it("gives the worker what an older browser lacks: without it no picture would load", async () => {
  vi.stubGlobal("addEventListener", vi.fn());
  Reflect.deleteProperty(URL, "canParse");
  await import("./sw");
  expect(URL.canParse("https://pictures.test/1.png")).toBe(true);
});
