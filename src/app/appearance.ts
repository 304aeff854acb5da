/*
 * Copies the text size, language and colour settings onto the document. Each setting has its own
 * apply function, which reads the stored value afresh, so the same function serves the first run
 * and each later change. The colours also follow the system's dark mode, since the "system" theme
 * depends on it.
 */
import { currentLocale, loadLocale, localeForSetting, S } from "../i18n/S";
import { readSetting } from "../storage/settings";
import { GStorage } from "../storage/GStorage";
import { firstTextScale } from "./firstTextScale";
import { colorThemeTypes, themeTypes } from "../ui/theme";

const systemDark = window.matchMedia("(prefers-color-scheme: dark)");

/** Shows text, colours and language as the settings say, now and after each change. */
export async function followSettings(): Promise<void> {
  GStorage.setting.watch("textScale", applyTextScale);
  GStorage.setting.watch("languageCode", applyLanguage);
  for (const key of ["customColor", "themeMode"]) GStorage.setting.watch(key, applyColours);
  systemDark.addEventListener("change", applyColours);

  applyTextScale();
  applyLanguage();
  await applyColours();
}

function applyTextScale(): void {
  const textScale = readSetting("textScale");
  document.documentElement.style.setProperty("--text-scale", String(textScale));
  firstTextScale.keep(textScale);
}

function applyLanguage(): void {
  loadLocale(localeForSetting(readSetting("languageCode")));
  // The lang attribute takes hyphens, so a locale such as zh_CN becomes zh-CN.
  document.documentElement.lang = currentLocale().replace("_", "-");
  document.title = S.appName;
}

async function applyColours(): Promise<void> {
  const theme = themeTypes[readSetting("themeMode")];
  const dark = theme === "dark" || (theme === "system" && systemDark.matches);
  const seed = readSetting("customColor");
  const { style } = document.documentElement;
  style.colorScheme = dark ? "dark" : "light";

  // The style sheet holds the default scheme, so most starts need no colour arithmetic.
  if (seed === 0 && !dark && !style.getPropertyValue("--primary")) return;
  // An inline --primary means that other colours were written before. The default light scheme is
  // then computed as well, to overwrite them. A seed without an entry falls back to the first
  // colour.
  const { colorScheme } = await import("../ui/colorScheme");
  const colours = colorScheme(colorThemeTypes[seed]?.color ?? colorThemeTypes[0].color, dark);
  for (const [name, colour] of Object.entries(colours)) style.setProperty(name, colour);
}
