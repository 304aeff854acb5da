/*
 * Replaces words in a scene, in some episodes or in the whole script, whichever is the narrowest
 * that the instruction names. All of it runs through one replacer, which adds up the length of the
 * texts and refuses before they grow too long.
 */
import { Refusal } from "../../Refusal";
import { type AppScript, isSame, refuseTooLong, reword, withEpisodes } from "./AppScript";
import type { Form } from "./Form";
import { inScenes, type Instruction } from "./Instruction";
import { PART_OF_STORY } from "./partOfStory";

export const QUOTE_FORMS: readonly Form[] = [
  ["把[^“]*“{…}”改成“{…}”", replaceWords, "把“怕。”改成“不怕。”"],
];

export const THING_FORMS: readonly Form[] = [
  [
    "把(剧本)?(所有的?|(时间|年代)?从)?{}改成{新}",
    replaceThing,
    "把失踪换成离家",
    "时间从黄昏改成早上",
  ],
];

/** "把怀表换成戒指" */
function replaceThing(instruction: Instruction, from: string, to: string): AppScript | undefined {
  const isOfSomebody = instruction.script.characters.some(
    ({ name }) => name && from.includes(name),
  );
  if (isOfSomebody || PART_OF_STORY.test(from)) return undefined;
  // Drops the measure word, as the text may have its own: "一枚戒指" becomes "戒指". At least two
  // characters must follow, so "一把刀" stays whole.
  return replaceWords(instruction, from, to.replace(/^一[把个只条张封件枚本支台块部幅](?=..)/, ""));
}

export function replaceWords(instruction: Instruction, from: string, to: string): AppScript {
  const { script, place, episodes, scene } = instruction;
  const replace = replacer(from, to);
  const changed = scene
    ? inScenes(instruction, (each) => reword(each, replace))
    : place
      ? withEpisodes(script, episodes, (episode) => reword(episode, replace))
      : reword(script, replace);
  if (isSame(changed, script)) throw new Refusal(422, `${place || "剧本"}里没有“${from}”`);
  return changed;
}

/**
 * The spared field keeps its text and doesn't count towards the length.
 */
export function replaceAll<Part>(part: Part, from: string, to: string, spared?: string): Part {
  const replace = replacer(from, to);
  return reword(part, (text, field) => (field === spared ? text : replace(text)));
}

/** Refuses texts that get too long together, before it writes them: a word may stand there a million times. */
function replacer(from: string, to: string): (text: string) => string {
  if (from.length === 1)
    throw new Refusal(422, `只改“${from}”一个字，会改错别的词，请连着前后的字一起说`);
  // Shared by all calls of one replacer, so the limit holds for the texts together.
  let length = 0;
  return (text) => {
    const parts = text.split(from);
    // A text of 100 characters with "怀表" three times, changed to "金戒指", counts 100 + 3 × (3 − 2) =
    // 103.
    length += text.length + (parts.length - 1) * (to.length - from.length);
    refuseTooLong(length);
    return parts.join(to);
  };
}
