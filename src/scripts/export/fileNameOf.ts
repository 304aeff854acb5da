import { now } from "../../kernel/clock";

const LONGEST_TITLE = 60;

/** A new name each time. Signs that lead out of the folder, or that some system refuses, become "_". */
export function fileNameOf(title: string, ending: string): string {
  const name = [...title.trim().replace(/[\p{Cc}\\/:*?"<>|]|^\.+/gu, "_")]
    .slice(0, LONGEST_TITLE)
    .join("");
  return `${name || "剧本"}_${now()}${ending}`;
}
