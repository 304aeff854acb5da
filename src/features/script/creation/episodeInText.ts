/** "最后一集" and "前三集" name none: a Chinese number counts only after "第". */
const NAME = /([0-9]+)\s*[集话]|第\s*([一二两三四五六七八九十]+)\s*[集话]/;
const DIGITS = "零一二三四五六七八九";

/** The number of the episode that a text names first, in digits or in Chinese. */
export function episodeInText(text: string): number | undefined {
  const [, digits, numerals] = NAME.exec(text) ?? [];
  if (digits) return Number(digits);
  return numerals ? readChinese(numerals.replace("两", "二")) : undefined;
}

/** Up to 99, as in 二十一. */
function readChinese(text: string): number {
  const [ones = "", tens] = text.split("十").toReversed();
  const tensDigit = tens === "" ? 1 : DIGITS.indexOf(tens ?? "零");
  return tensDigit * 10 + DIGITS.indexOf(ones || "零");
}
