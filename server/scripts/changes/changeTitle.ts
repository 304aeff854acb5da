/*
 * Gives the script or a single episode a new title. changeTitle does the work, and the other two
 * handlers filter looser phrasings before it: callEpisode drops words that ask for some kind of
 * title, and renameEpisode drops those that may concern a person or tell an event.
 */
import { type AppScript, withEpisode } from "./AppScript";
import { eventIn } from "./eventIn";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

const CALLED = "(改成|改?叫[做作]?|改名为|用|定|[:：])";

/**
 * The lookahead (?!《) keeps titles in 《》 out of the plain forms. The form that spells out the
 * marks captures what is between them, so they don't end up in the title.
 */
export const TITLE_FORMS: readonly Form[] = [
  [
    `把?(剧本)?(另取一个)?(标题|剧本名字)(另取一个，?|还是?|就|我?想)?，?${CALLED}(?!《){新}`,
    changeTitle,
    "片名换成钟楼疑云",
    "第2集标题：花开",
    "标题换一个，叫钟声",
  ],
  [`把(剧本)?(名字)?${CALLED}(?!《){新}`, renameEpisode, "第2集改名为海边", "把剧本改名为钟声"],
  [
    `把?(剧本)?(另取一个)?(标题|名字)?(还是?|就|我?想)?，?${CALLED}?《{…}》`,
    changeTitle,
    "把标题改成《雾里有人》",
    "第2集叫《青花碗》",
    "第1集标题《停摆》",
  ],
  ["把?(标题|名字)?叫[做作]?{[^“《，]+的}", callEpisode, "第2集叫新来的"],
];

/** "把标题改成《雾里有人》" */
export function changeTitle(
  { script, place, scene, episodes }: Instruction,
  title: string,
): AppScript | undefined {
  if (!place) return { ...script, title };
  // One title can't serve several episodes, and a scene has none to set here.
  const [episode, ...others] = episodes;
  return scene || others.length > 0 ? undefined : withEpisode(script, episode!, { title });
}

const LONGEST_PLAIN_TITLE = 4;

/**
 * "第2集改名为海边", "把剧本改名为钟声": without either it may be about a person. "第2集改成林夏去看海" says what
 * happens there.
 */
function renameEpisode(instruction: Instruction, title: string): AppScript | undefined {
  // Up to four characters count as a title without a closer look, so "第2集改成海边" renames the
  // episode. Longer words are a title too unless eventIn finds an event in them and the wish
  // begins with 改成; after 改名为 they are taken as they stand.
  const isEvent = title.length > LONGEST_PLAIN_TITLE && eventIn(title, instruction.script);
  if (/^把?改成/.test(instruction.words) && isEvent) return undefined;
  const isOfStory = /^把?(?:这[个部])?(?:剧本?|故事|短剧)/.test(instruction.words);
  return instruction.place || isOfStory ? changeTitle(instruction, title) : undefined;
}

/** "第2集叫新来的", but not "叫更好听的" */
function callEpisode(instruction: Instruction, title: string): AppScript | undefined {
  return /^(?:更|别的|其他|另|什么|哪|好|有)/.test(title)
    ? undefined
    : renameEpisode(instruction, title);
}
