const DIGITS = "零一二三四五六七八九";

export const NUMBER = "(?:\\d+|[一二两三四五六七八九十]+)";

/** The value of a number such as "12" or "十二" (Chinese only up to 99). Most other texts give 0. */
export function readNumber(text: string): number {
  if (/^\d+$/.test(text)) return Number(text);
  const [tens, units] = text.includes("十") ? text.split("十") : ["零", text];
  return (tens ? digit(tens) : 1) * 10 + (units ? digit(units) : 0);
}

const digit = (character: string) => Math.max(0, DIGITS.indexOf(character.replace("两", "二")));
