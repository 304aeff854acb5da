/*
 * Checks which catalogue a locale name or a saved setting leads to, and that text read through `S`
 * follows a change of language. The tests share one current locale, so each loads the one it needs
 * first.
 */
import { autorun } from "mobx";
import { expect, test } from "vitest";
import { S, currentLocale, loadLocale, localeForSetting } from "./S";

test.each([
  ["zh_TW", "zh_TW"],
  ["zh-TW", "zh_TW"],
  ["zh_HK", "zh_CN"],
  ["en_US", "en"],
  ["ja_JP", "ja"],
  ["fr", "en"],
  [localeForSetting(undefined), "zh_CN"],
  [localeForSetting("f"), "zh_CN"],
  [localeForSetting("ja"), "ja"],
])("locale %s loads %s", async (name, loaded) => {
  await loadLocale(name);
  expect(currentLocale()).toBe(loaded);
});

test("a reader sees its texts change with the language", async () => {
  await loadLocale("zh_CN");
  const seen: string[] = [];
  const stop = autorun(() => seen.push(`${S.linkOpenFailed("x")} ${S.colorThemeList("pink")}`));
  // Superseded by the next line before its texts arrive, so `seen` gets no Japanese entry.
  void loadLocale("ja");
  await loadLocale("zh_TW");
  stop();
  expect(seen).toEqual(["无法打开链接: x 粉色", "無法打開連結: x 粉紅色"]);
});

test("an unknown choice shows its general text", async () => {
  await loadLocale("ja");
  expect(S.colorThemeList("mauve")).toBe("颜色");
});
