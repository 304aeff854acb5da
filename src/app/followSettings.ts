/*
 * Applies the settings to the document and keeps a copy of the look for the next start. Text size,
 * theme and colours are written together as one style text, so a change of any of them rebuilds
 * the whole. Language goes its own way, since its texts must load first, and consent is noted in
 * the preference store.
 */
import { loadLocale, localeForSetting, S } from "../i18n/S";
import { bestEffort } from "../kernel/bestEffort";
import { preferenceStore } from "../platform/preferenceStore";
import { readSetting } from "../storage/settings";
import { GStorage } from "../storage/GStorage";
import { HAS_APP } from "../posts/share/sharedPost";
import { colourBrowserBars } from "../ui/colourBrowserBars";
import { colorThemeTypes, type ThemeType, themeTypes } from "../ui/theme";

const root = document.documentElement;

const COLOR_SCHEMES: Record<ThemeType, string> = {
  light: "light",
  dark: "dark",
  system: "light dark",
};

export async function followSettings(): Promise<void> {
  GStorage.setting.watch("languageCode", () => bestEffort(applyLanguage()));
  for (const name of ["textScale", "themeMode", "customColor"])
    GStorage.setting.watch(name, () => bestEffort(applyLook()));
  GStorage.setting.watch("privacyAccepted", noteConsent);
  // With "light dark" the browser switches the page by itself, so only its bars need a call.
  matchMedia("(prefers-color-scheme: dark)").addEventListener("change", colourBrowserBars);

  visualViewport?.addEventListener("resize", markZoom);

  noteConsent();
  bestEffort(applyLook());
  // Awaited so that the texts are there before the app renders; a failure doesn't stop the start.
  await applyLanguage().catch(() => {});
}

function noteConsent(): void {
  if (readSetting("privacyAccepted")) preferenceStore.set(HAS_APP, 1);
  else preferenceStore.remove(HAS_APP);
}

async function applyLook(): Promise<void> {
  const seed = readSetting("customColor");
  const colours = await coloursOf(seed);
  // The colours may have taken time to load. If another seed was chosen meanwhile, that change's
  // own call writes the look, and this older one must not overwrite it.
  if (seed !== readSetting("customColor")) return;

  const colorScheme = COLOR_SCHEMES[themeTypes[readSetting("themeMode")]!];
  const look = `color-scheme: ${colorScheme}; --text-scale: ${readSetting("textScale")}; ${colours}`;
  // Replaces all inline styles, so going back to the default removes the former colours.
  root.style.cssText = look;
  // The script in index.html reads this for the first paint, before the app has loaded.
  preferenceStore.set("look", look);
  colourBrowserBars();
}

/** The default colours are in the style sheet, so only other ones must be computed. */
async function coloursOf(seed: number): Promise<string> {
  if (seed === 0) return "";
  const { colorScheme } = await import("../ui/colorScheme");
  const colours = Object.entries(colorScheme(colorThemeTypes[seed]!.color));
  // A pair such as ["--primary", "red"] becomes "--primary:red".
  return colours.map((declaration) => declaration.join(":")).join(";");
}

function markZoom(): void {
  // The small margin keeps rounding in the scale from counting as a zoom.
  root.toggleAttribute("data-zoomed", visualViewport!.scale > 1.01);
}

async function applyLanguage(): Promise<void> {
  await loadLocale(localeForSetting(readSetting("languageCode")));
  document.title = S.appName;
}
