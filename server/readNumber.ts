const DIGITS = "零一二三四五六七八九";

/** Matches a number in digits, or one up to 99 in Chinese. */
export const NUMBER = "\\d+|[一二两三四五六七八九十]+";

/** Reads "12" and "十二". Returns 0 for other texts. */
export function readNumber(text: string): number {
  if (/^\d+$/.test(text)) return Number(text);
  const [tens, units] = text.includes("十") ? text.split("十") : ["零", text];
  return (tens ? digit(tens) : 1) * 10 + (units ? digit(units) : 0);
}

const digit = (character: string) => Math.max(0, DIGITS.indexOf(character.replace("两", "二")));
