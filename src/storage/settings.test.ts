/*
 * Checks that stored values of a wrong type or out of range read as a default or the nearest
 * limit.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { GStorage } from "./GStorage";
import { readSetting } from "./settings";

beforeAll(async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  await GStorage.init();
});

test.each([
  ["textScale", undefined, 1],
  ["textScale", 2, 1.5],
  ["textScale", 0.5, 0.9],
  ["textScale", "1.2", 1],
  ["customColor", 18, 18],
  ["customColor", 19, 0],
  ["customColor", -1, 0],
  ["themeMode", 3, 0],
  ["privacyAccepted", "true", false],
  ["languageCode", undefined, "f"],
] as const)("%s stored as %s reads as %s", async (name, stored, expected) => {
  // Bypasses `writeSetting`, whose types would reject the invalid values.
  await GStorage.setting.put(name, stored);
  expect(readSetting(name)).toBe(expected);
});
