import { GStorage } from "./GStorage";

function indexUpTo(last: number) {
  return (stored: unknown) =>
    Number.isInteger(stored) && Number(stored) >= 0 && Number(stored) <= last ? Number(stored) : 0;
}

const isTrue = (stored: unknown) => stored === true;

function textScale(stored: unknown): number {
  if (typeof stored !== "number" || Number.isNaN(stored)) return 1;
  return Math.min(Math.max(stored, 0.9), 1.5);
}

/** Makes a sound value of whatever is stored, or of nothing. */
const SETTINGS = {
  privacyAccepted: isTrue,
  /** Index of the brand colour, of 19. */
  customColor: indexUpTo(18),
  dynamicColor: isTrue,
  /** Light, dark, system. */
  themeMode: indexUpTo(2),
  textScale,
  /** "f" follows the app's own language. */
  languageCode: (stored: unknown) => (typeof stored === "string" ? stored : "f"),
};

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
