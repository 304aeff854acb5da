const JOINED = "[0-9一二两三四五六七八九十第和跟与及到至、,，~～\\s-]*";
const UNTIL = "写?[到至~～-]";
/**
 * Matches the names of episodes: "第2、3集" names two, "第2集到第4集" three. "三集", "最后一集" and "再写3集" name none.
 */
export const EPISODES = new RegExp(
  `(?:第|(?<![0-9下余后前他面的]|再[写来加]|多写)[0-9])(?:${JOINED}[集话]${UNTIL})?${JOINED}[集话]`,
  "g",
);
const NUMBER = "[0-9]+|[一二三四五六七八九]?十[一二三四五六七八九]?|[一二两三四五六七八九]";
const SPAN = new RegExp(`(${NUMBER})(?:[集话]?\\s*${UNTIL}\\s*第?(${NUMBER}))?`, "g");
const DIGITS = "零一二三四五六七八九";

export function episodesInText(text: string): number[] {
  const spans = text.match(EPISODES)?.flatMap((names) => [...names.matchAll(SPAN)]) ?? [];
  const numbers = spans.flatMap(([, first = "", last = first]) => {
    const start = readNumber(first);
    const length = Math.min(Math.max(readNumber(last) - start + 1, 1), 99);
    return Array.from({ length }, (_, index) => start + index);
  });
  return [...new Set(numbers)];
}

/** For texts that name no episode: gives 2 for "先写两集". */
export const countInText = (text: string): number =>
  readNumber(new RegExp(`(${NUMBER})\\s*[集话]`).exec(text)?.[1] ?? "1");

/** Reads Chinese numbers only up to 99, such as 二十一. */
function readNumber(text: string): number {
  const [units = "", tens = "零"] = text.replace("两", "二").split("十").toReversed();
  return Number(text) || DIGITS.indexOf(tens || "一") * 10 + DIGITS.indexOf(units || "零");
}
