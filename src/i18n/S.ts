/*
 * Keeps the current language's name and texts together in one observable box; `S` looks each key
 * up there at every read. `loadLocale` picks the nearest catalogue, waits for it and swaps the
 * box's content in one action. Simplified Chinese is imported statically and is current from the
 * start, so texts can be read before anything has loaded.
 */
import { observable, runInAction } from "mobx";
import type { Messages } from "./messages/en";
import { zh_CN } from "./messages/zh_CN";

const catalogues = {
  zh_CN: () => zh_CN,
  en: async () => (await import("./messages/en")).en,
  ja: async () => (await import("./messages/ja")).ja,
  zh_TW: async () => (await import("./messages/zh_TW")).zh_TW,
};
const SAME_LANGUAGE: Record<string, LocaleName> = { en: "en", ja: "ja", zh: "zh_CN" };
export const FOLLOW_SYSTEM = "f";

export type LocaleName = keyof typeof catalogues;

const current = observable.box<{ name: LocaleName; texts: Messages }>(
  { name: "zh_CN", texts: zh_CN },
  { deep: false },
);
let wanted: LocaleName = "zh_CN";

/** The texts in the current language. Read them while rendering: observers follow a change of language. */
export const S = new Proxy(zh_CN, {
  get: (_, key: keyof Messages) => current.get().texts[key],
});

export function currentLocale(): LocaleName {
  return current.get().name;
}

/** Switches the language, to the nearest there is: "zh_HK" gives Simplified Chinese, "fr" English. */
export async function loadLocale(choice: string): Promise<void> {
  const name = nearestLocale(choice);
  wanted = name;
  const texts = await catalogues[name]();
  // With overlapping calls the latest choice wins: a catalogue that arrives after another was
  // asked for is dropped.
  if (name === wanted) runInAction(() => current.set({ name, texts }));
}

export function localeForSetting(languageCode: string | undefined): string {
  return !languageCode || languageCode === FOLLOW_SYSTEM ? "zh_CN" : languageCode;
}

function nearestLocale(choice: string): LocaleName {
  const name = choice.replaceAll("-", "_");
  // "zh-HK" has become "zh_HK", which has no catalogue, so its first part "zh" decides.
  if (Object.hasOwn(catalogues, name)) return name as LocaleName;
  return SAME_LANGUAGE[name.split("_")[0] ?? ""] ?? "en";
}
