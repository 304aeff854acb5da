/*
 * Replaces, shortens or retells the summary of the script or of one episode. `changeSummary` takes
 * over a given text, while `tellAnew` reads the wish from the words around 简介 and chooses between
 * cutting and retelling. New text for a single target goes through `withSummary`; retelling works
 * on the whole script alone.
 */
import { readNumber } from "../../../readNumber";
import { asSentence, sentencesOf } from "../story/sentencesOf";
import { ideaOf } from "../story/teller";
import { type AppScript, withEpisode } from "./AppScript";
import { OF_DESCRIPTION } from "./changeNature";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

const SUMMARY = "(剧本)?的?(内容|剧情)?(简介|梗概|概要|介绍|概述)";

export const SUMMARY_FORMS: readonly Form[] = [
  [
    `把${SUMMARY}(改成(一句话|这样|如下)?[:：，]?|就?写?[:：])“?{…}”?`,
    changeSummary,
    "第二集的梗概改成林夏去了海边",
  ],
  [
    `把?{[^“]*}${SUMMARY}{[^“]*}`,
    tellAnew,
    "简介太长了",
    "简介砍一半",
    "简介改短点，两句话就行",
    "重写一下简介",
    "简介写得更吸引人一点",
  ],
];

const SHORTER = /长|啰嗦|短|精简|压缩|概括|简[洁单]|一半|几句|删掉一点|[一两三]句/;
const LONGER = /[更再不]长|加|太短|不够/;
const RETOLD = /重|写|润色|优化|[换改]|得|[再更]|不|没|太|像/;
/** May ask for a certain length or certain words. */
const BEYOND = /要|加|[长短]|补|段|字/;

function changeSummary(instruction: Instruction, summary: string): AppScript | undefined {
  return OF_DESCRIPTION.test(summary)
    ? undefined
    : withSummary(instruction, () => asSentence(summary));
}

function tellAnew(instruction: Instruction, before: string, after: string): AppScript | undefined {
  const { characters } = instruction.script;
  // With a character's name before the word for the summary, the request is left to other forms.
  if (characters.some(({ name }) => name && before.includes(name))) return undefined;
  const wish = before + after;
  const [count = ""] = /[一两三](?=句)/.exec(wish) ?? [];
  // 长 is in both patterns: 太长了 asks for a cut, but 再长一点 also matches `LONGER` and ends up
  // undefined because of `BEYOND`.
  if (SHORTER.test(wish) && !LONGER.test(wish))
    return shortenSummary(instruction, readNumber(count));
  return RETOLD.test(wish) && !BEYOND.test(wish) ? retellSummary(instruction) : undefined;
}

function shortenSummary(instruction: Instruction, count: number): AppScript | undefined {
  return withSummary(instruction, (former) => {
    const sentences = sentencesOf(former);
    // Without a count, half stays, rounded up: of five sentences three stay, and `sentences[3]` is
    // the first to go. If there is no such sentence, the summary stays as it is.
    const next = sentences[count || Math.ceil(sentences.length / 2)];
    return next ? former.slice(0, former.indexOf(next)).trimEnd() : former;
  });
}

function retellSummary({ script, place }: Instruction): AppScript | undefined {
  // The first and the last episode are left out, and each of the others offers the last sentence
  // of its description.
  const events = script.episodes
    .slice(1, -1)
    .flatMap(({ description = "" }) => sentencesOf(description).slice(-1));
  if (place || events.length === 0) return undefined;
  const { description: former = "" } = script;
  // Repeated requests rotate through the events. If the summary holds the second of three, the
  // third follows; after the last, or if none is found, -1 + 1 or the remainder leads back to the
  // first.
  const next = events[(events.findIndex((event) => former.includes(event)) + 1) % events.length]!;
  return { ...script, description: `${ideaOf(former)}。\n${next}而这，才只是开始。` };
}

function withSummary(
  { script, place, episodes, scene }: Instruction,
  change: (former: string) => string,
): AppScript | undefined {
  if (!place) return { ...script, description: change(script.description ?? "") };
  const [episode, ...others] = episodes;
  // A scene or several episodes have no single summary to change.
  return scene || others.length > 0
    ? undefined
    : withEpisode(script, episode!, { description: change(episode!.description ?? "") });
}
