import { currentLocale, loadLocale, localeForSetting, S } from "../i18n/S";
import { preferenceStore } from "../platform/preferenceStore";
import { readSetting } from "../storage/settings";
import { GStorage } from "../storage/GStorage";
import { colorThemeTypes, type ThemeType, themeTypes } from "../ui/theme";

const root = document.documentElement;

const COLOR_SCHEMES: Record<ThemeType, string> = {
  light: "light",
  dark: "dark",
  system: "light dark",
};

/** Shows text, colours and language as the settings say, now and after each change. */
export async function followSettings(): Promise<void> {
  GStorage.setting.watch("textScale", applyTextScale);
  GStorage.setting.watch("languageCode", applyLanguage);
  GStorage.setting.watch("themeMode", applyTheme);
  GStorage.setting.watch("customColor", applySeedColour);
  matchMedia("(prefers-color-scheme: dark)").addEventListener("change", colourBrowserBars);

  visualViewport?.addEventListener("resize", markZoom);

  applyTextScale();
  applyLanguage();
  applyTheme();
  await applySeedColour();
}

// The script in index.html reads what is kept here, since the settings open too late for the first paint.

function applyTextScale(): void {
  const textScale = readSetting("textScale");
  root.style.setProperty("--text-scale", String(textScale));
  preferenceStore.set("text_scale", textScale);
}

function applyTheme(): void {
  const colorScheme = COLOR_SCHEMES[themeTypes[readSetting("themeMode")]!];
  root.style.colorScheme = colorScheme;
  preferenceStore.set("color_scheme", colorScheme);
  colourBrowserBars();
}

function colourBrowserBars(): void {
  const meta = document.querySelector<HTMLMetaElement>("meta[name=theme-color]");
  if (meta) meta.content = getComputedStyle(document.body).backgroundColor;
}

function markZoom(): void {
  root.toggleAttribute("data-zoomed", visualViewport!.scale > 1.01);
}

function applyLanguage(): void {
  loadLocale(localeForSetting(readSetting("languageCode")));
  root.lang = currentLocale().replace("_", "-");
  document.title = S.appName;
}

async function applySeedColour(): Promise<void> {
  const seed = readSetting("customColor");
  // The style sheet holds the default scheme, so most starts need no colour arithmetic.
  if (seed === 0 && !root.style.getPropertyValue("--primary")) return;
  const { colorScheme } = await import("../ui/colorScheme");
  const colours = colorScheme(colorThemeTypes[seed]!.color);
  for (const [name, colour] of Object.entries(colours)) root.style.setProperty(name, colour);
}
