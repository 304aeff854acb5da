import { observable, runInAction } from "mobx";
import { en, type Messages } from "./messages/en";
import { ja } from "./messages/ja";
import { zh_CN } from "./messages/zh_CN";
import { zh_TW } from "./messages/zh_TW";

const catalogues = { en, ja, zh_CN, zh_TW };
const SAME_LANGUAGE: Record<string, LocaleName> = { en: "en", ja: "ja", zh: "zh_CN" };
const FOLLOW_SYSTEM = "f";

export type LocaleName = keyof typeof catalogues;

const current = observable.box<LocaleName>("zh_CN");

/** The texts in the current language. Read them while rendering: observers follow a change of language. */
export const S = new Proxy(en, {
  get: (english, key: keyof Messages) => catalogues[current.get()][key] ?? english[key],
});

export function currentLocale(): LocaleName {
  return current.get();
}

/** Switches the language, to the nearest there is: "zh_HK" gives Simplified Chinese, "fr" English. */
export function loadLocale(name: string): void {
  runInAction(() => current.set(nearestLocale(name)));
}

/** The locale that the stored language choice stands for. */
export function localeForSetting(languageCode: string | undefined): string {
  return !languageCode || languageCode === FOLLOW_SYSTEM ? "zh_CN" : languageCode;
}

function nearestLocale(name: string): LocaleName {
  const wanted = name.replaceAll("-", "_");
  if (Object.hasOwn(catalogues, wanted)) return wanted as LocaleName;
  return SAME_LANGUAGE[wanted.split("_")[0] ?? ""] ?? "en";
}
