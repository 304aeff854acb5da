/*
 * Counts the words that address a writer, outside of quotations, in the script's JSON before and
 * after a change: one that occurs more often now has probably slipped in from the request.
 */
import type { AppScript } from "./AppScript";

const ADDRESSES_WRITER =
  /不对(?!劲)|应该|帮我|[加写]上|合并|单独写|[加多][一两几][场段句](?![：:])|[两三四五几]集|一句(?=[：:])|(?<=集)叫|[改换]成|简介|标题|台词|对白|地点|场景|时间要|(?<![个成是为当])(?:[男女]主|主角|反派)/g;
const QUOTED = /“[^”]*”|《[^》]*》/g;

/** Whether a request seems to have been written into the script: "地点不对，应该在琴房。" */
export function leaksRequest(said: string, before: AppScript, after: AppScript): boolean {
  const [former, latter] = [before, after].map((script) => JSON.stringify(script));
  const words = said.replace(QUOTED, "").match(ADDRESSES_WRITER) ?? [];
  return words.some((word) => latter!.split(word).length > former!.split(word).length);
}
