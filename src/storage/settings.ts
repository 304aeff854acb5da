/*
 * Reads and writes settings by name. Stored values are checked on reading, not on writing, so each
 * entry of `SETTINGS` must accept anything, even undefined, and give a usable value.
 */
import { GStorage } from "./GStorage";

/**
 * With `last` 18, 18 stays, while 19, -1, 1.5 and "3" give 0.
 */
function indexUpTo(last: number) {
  return (stored: unknown) =>
    Number.isInteger(stored) && Number(stored) >= 0 && Number(stored) <= last ? Number(stored) : 0;
}

/**
 * The text "true" doesn't count.
 */
const isTrue = (stored: unknown) => stored === true;

function textScale(stored: unknown): number {
  if (typeof stored !== "number" || Number.isNaN(stored)) return 1;
  // Numbers out of range move to the nearest limit, so 2 gives 1.5.
  return Math.min(Math.max(stored, 0.9), 1.5);
}

const SETTINGS = {
  privacyAccepted: isTrue,
  /** Index in `colorThemeTypes`. */
  customColor: indexUpTo(18),
  dynamicColor: isTrue,
  /** 0 for light, 1 for dark, 2 for the system's choice. */
  themeMode: indexUpTo(2),
  textScale,
  /** "f" stands for the app's default language. */
  languageCode: (stored: unknown) => (typeof stored === "string" ? stored : "f"),
};

/**
 * Derived from the readers, so a new entry above is typed everywhere.
 */
type Settings = { [Name in keyof typeof SETTINGS]: ReturnType<(typeof SETTINGS)[Name]> };

export function readSetting<Name extends keyof Settings>(name: Name): Settings[Name] {
  return SETTINGS[name](GStorage.setting.get(name)) as Settings[Name];
}

export function writeSetting<Name extends keyof Settings>(
  name: Name,
  value: Settings[Name],
): Promise<void> {
  return GStorage.setting.put(name, value);
}
