import { literal } from "../story/patternOf";
import type { AppScript } from "./AppScript";

/** "罗承这个名字太怪了，给他换一个": whom an order means who were named just before. What somebody says stays. */
const ORDERED = /“[^“”]*”|(?<=[，。！？,!?][^，。！？,!?“]{0,8})([把将让给])[他她](?!们)/g;

export function nameThem(text: string, { characters }: AppScript): string {
  const names = characters.flatMap(({ name }) => (name ? literal(name) : []));
  if (names.length === 0) return text;
  const named = new RegExp(names.join("|"), "g");
  return text.replace(ORDERED, (pronoun, order: string | undefined, index: number) => {
    if (!order) return pronoun;
    const last = text.slice(0, index).match(named)?.at(-1);
    return last ? order + last : pronoun;
  });
}
