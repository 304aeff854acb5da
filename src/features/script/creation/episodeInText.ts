const NUMBER = /第?([0-9]+|[一二两三四五六七八九十]+)[集话]/;
const DIGITS = "零一二三四五六七八九";

/** The number of the episode that a text names first, in digits or in Chinese. */
export function episodeInText(text: string): number | undefined {
  const [, found] = NUMBER.exec(text) ?? [];
  if (!found) return undefined;
  return /\d/.test(found) ? Number(found) : readChinese(found.replace("两", "二"));
}

/** Up to 99, as in 二十一. */
function readChinese(text: string): number {
  const [ones = "", tens] = text.split("十").toReversed();
  const tensDigit = tens === "" ? 1 : DIGITS.indexOf(tens ?? "零");
  return tensDigit * 10 + DIGITS.indexOf(ones || "零");
}
