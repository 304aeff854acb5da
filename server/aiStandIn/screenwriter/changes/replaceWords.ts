/*
 * Replaces words or whole lines of dialogue, in the narrowest part that the instruction names: a
 * scene, some episodes or the script. A line is picked by its position and speaker, a quotation by
 * its text, and a thing by its bare name. Replacements of words share one function, which also
 * guards the script's length. A change that finds nothing to replace is refused, so the user
 * learns that the words aren't there.
 */
import { Refusal } from "../../../Refusal";
import { NARRATORS } from "./addLine";
import {
  type AppLine,
  type AppScript,
  isSame,
  refuseTooLong,
  reword,
  withEpisodes,
} from "./AppScript";
import type { Form } from "./Form";
import { inScenes, type Instruction, PART_OF_STORY } from "./Instruction";

export const QUOTE_FORMS: readonly Form[] = [
  ["把{[^“]*}“{…}”(这?一?个?([字词]|句话?))?改成“{…}”", replaceQuoted, "把“怕。”改成“不怕。”"],
  [
    "把({}说?的?)?{(?:第一|开头|开场|最后|结尾)的?(?:[那这]?第?一?句(?:台词|对白|话)?|台词|对白|话)|开场白}改成[:：]?(“{…}”|{新})",
    replaceLine,
    "第1集最后一句台词改成“走吧。”",
    "林夏的第一句话改成“走吧。”",
  ],
];

export const THING_FORMS: readonly Form[] = [
  [
    "把(剧本)?(所有的?|(时间|年代)?从)?{}(这个?[词字])?改成{新}",
    replaceThing,
    "把失踪换成离家",
    "时间从黄昏改成早上",
  ],
];

function replaceLine(
  instruction: Instruction,
  who: string,
  which: string,
  quoted: string,
  plain: string,
): AppScript | undefined {
  const { place, episodes, scene } = instruction;
  const lines = (scene ? [scene] : episodes.flatMap(({ scenes }) => scenes))
    .flatMap(({ dialogues }) => dialogues)
    .filter(({ characterName = "" }) =>
      who ? characterName === who : !NARRATORS.includes(characterName),
    );
  // "第一句" and "开场白" mean the first line; anything else, even a bare "台词", means the last.
  // Narrators are left out above unless they are named as the speaker.
  const line = lines.at(/第一|^开/.test(which) ? 0 : -1);
  if (!line) throw new Refusal(422, `${place || "剧本"}里没有${who}的台词`);
  return withLine(instruction, line, quoted || plain);
}

const withLine = (instruction: Instruction, line: AppLine, content: string): AppScript =>
  inScenes(instruction, (each) => ({
    ...each,
    dialogues: each.dialogues.map((other) => (other === line ? { ...line, content } : other)),
  }));

function replaceQuoted(instruction: Instruction, where: string, from: string, to: string) {
  const { script } = instruction;
  const replace = replacer(from, to);
  const isOfSummary = /简介|梗概|概要/.test(where) && !instruction.place;
  // Words that name neither the summary nor the dialogue don't narrow the search, so the
  // replacement covers everything in the named place.
  if (!isOfSummary && !/台词|对[白话]/.test(where)) return replaceWords(instruction, from, to);
  const changed = isOfSummary
    ? { ...script, description: replace(script.description ?? "") }
    : inScenes(instruction, (scene) => ({
        ...scene,
        dialogues: scene.dialogues.map((line) => ({
          ...line,
          content: replace(line.content ?? ""),
        })),
      }));
  if (isSame(changed, script)) throw new Refusal(422, `那里没有“${from}”`);
  return changed;
}

function replaceThing(instruction: Instruction, from: string, to: string): AppScript | undefined {
  const isOfSomebody = instruction.script.characters.some(
    ({ name }) => name && from.includes(name),
  );
  // Renaming a person or changing a part of the story takes more than swapping words, so both are
  // left alone here.
  if (isOfSomebody || PART_OF_STORY.test(from)) return undefined;
  // "一把雨伞" becomes "雨伞", as the text around the replaced word may have its own measure word. At
  // least two characters must follow, so "一把伞" stays whole.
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

export function replaceAll<Part>(part: Part, from: string, to: string, spared?: string): Part {
  const replace = replacer(from, to);
  return reword(part, (text, field) => (field === spared ? text : replace(text)));
}

function replacer(from: string, to: string): (text: string) => string {
  // A single character is mostly part of other words, which must stay.
  if (from.length === 1 && from !== "您")
    throw new Refusal(422, `只改“${from}”一个字，会改错别的词，请连着前后的字一起说`);
  // Adds up over all texts that one replacer handles, so the limit applies to the change as a
  // whole. A text of 5 characters in which "怕。" becomes "不怕。" once counts as 5 + 1 × (3 - 2) = 6.
  // It is checked before joining, so that an oversized text is never built.
  let length = 0;
  return (text) => {
    const parts = text.split(from);
    length += text.length + (parts.length - 1) * (to.length - from.length);
    refuseTooLong(length);
    return parts.reduce((joined, part) => {
      // "来砸场子" becomes "来要房租", and not "来来要房租".
      const isThere = !from.startsWith(to[0]!) && joined.endsWith(to[0]!);
      return joined + (isThere ? to.slice(1) : to) + part;
    });
  };
}
