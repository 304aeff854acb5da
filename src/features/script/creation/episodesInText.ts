/**
 * "最后一集", "前三集" and "再写3集" name none: a Chinese number counts only after "第". "第2、3集" names
 * two.
 */
export const EPISODES =
  /(?:第|(?<![0-9下余后前他面的]|再[写来加]|多写)[0-9])[0-9一二两三四五六七八九十第和跟与及到至、,，~～\s-]*[集话]/g;
const NUMBER = /[0-9]+|[一二三四五六七八九]?十[一二三四五六七八九]?|[一二两三四五六七八九]/g;
const DIGITS = "零一二三四五六七八九";

/** The numbers of the episodes that a text names, in digits or in Chinese. */
export function episodesInText(text: string): number[] {
  const numbers = text.match(EPISODES)?.flatMap((names) => names.match(NUMBER) ?? []) ?? [];
  return [...new Set(numbers.map(readNumber))];
}

/** In Chinese up to 99, as in 二十一. */
function readNumber(text: string): number {
  if (/[0-9]/.test(text)) return Number(text);
  const [ones = "", tens] = text.replace("两", "二").split("十").toReversed();
  const tensDigit = tens === "" ? 1 : DIGITS.indexOf(tens ?? "零");
  return tensDigit * 10 + DIGITS.indexOf(ones || "零");
}
