/*
 * Edits the synopsis of the script or of one episode. Replacing, extending and shortening each
 * give withSummary a function from the former text to the new one, and withSummary decides whose
 * description it is applied to. retellSummary and tellFact work on the whole script alone. A wish
 * that describes the synopsis instead of supplying its words is turned down with undefined by the
 * handlers that would write it in.
 */
import { SAID_OF_TEXT } from "../saidOfText";
import { asSentence, sentencesOf } from "../story/sentencesOf";
import { ideaOf } from "../story/teller";
import { type AppScript, withEpisode } from "./AppScript";
import { OF_DESCRIPTION } from "./changeNature";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { PART_OF_STORY } from "./partOfStory";

const SUMMARY = "(剧本)?的?(内容|剧情)?(简介|梗概|概要|介绍|概述)";

export const SUMMARY_FORMS: readonly Form[] = [
  [
    `把${SUMMARY}(改成(一句话|这样|如下)?[:：，]?|[:：])“?{…}”?`,
    changeSummary,
    "第二集的梗概改成林夏去了海边",
  ],
  [
    `把?(最后)?${SUMMARY}(里|中|后面?|末尾|{前面|开头})?(再|多)?(加上?|写上|补上?)一?[句点]?，?[:：]?“?{…}”?`,
    addToSummary,
    "简介里加上林夏怕水",
  ],
  [
    `把?${SUMMARY}((太|有点|好)(长|啰嗦)了?|精简|缩短|压缩|更(简?短|精简|简洁|简单)一点)`,
    shortenSummary,
    "简介太长了",
  ],
  [`删掉(一半|几句|一点)${SUMMARY}`, shortenSummary, "简介砍一半"],
  [
    `把?${SUMMARY}(缩短|精简|压缩|概括|写|改)?(成|到|为)?{一句}话?(概括)?`,
    shortenSummary,
    "简介缩短成一句",
  ],
  [`{重新?写|[换改]一?个|写|润色|优化}(一?[下个])?的?${SUMMARY}`, retellSummary, "重写一下简介"],
  [`把?${SUMMARY}{…}`, retellSummary, "简介写得更吸引人一点"],
  ["让{}(其实|应该)?是{…}", tellFact, "让姐姐是个医生"],
];

/** "重写", "帮我改一下", "写得更吸引人一点", but not "改成两句话" */
const RETOLD =
  /^(?:帮我|给我)*(?:重新?写|重来|润色|优化|[换改写](?![成为到得两几一短])|(?:[写改]得|[再更]|不够?|不太|太(?!长|啰嗦)|没|像)(?!要|.*[加短长简精]))/;

/** "第2集的梗概改成两人一起去海边" */
function changeSummary(instruction: Instruction, summary: string): AppScript | undefined {
  // "更详细的" says how the summary should be; without this check it would become the summary.
  return OF_DESCRIPTION.test(summary)
    ? undefined
    : withSummary(instruction, () => asSentence(summary));
}

/** "简介里加上林夏怕水" */
function addToSummary(
  instruction: Instruction,
  isAhead: string,
  fact: string,
): AppScript | undefined {
  if (OF_DESCRIPTION.test(fact)) return undefined;
  return withSummary(instruction, (former) =>
    isAhead ? asSentence(fact) + former : former + asSentence(fact),
  );
}

/** "简介太长了": it begins with what matters most. */
function shortenSummary(instruction: Instruction, ...[length]: string[]): AppScript | undefined {
  // The length is absent for forms that capture none, and then half is kept, rounded up: of five
  // sentences, three stay. With "一句" just the first one stays.
  return withSummary(instruction, (former) => {
    const sentences = sentencesOf(former);
    const next = sentences[length === "一句" ? 1 : Math.ceil(sentences.length / 2)];
    // Cuts the original text where the first unwanted sentence begins, instead of joining
    // sentences, so line breaks in the kept part survive. If there is no such sentence, the text
    // is already short enough.
    return next ? former.slice(0, former.indexOf(next)).trimEnd() : former;
  });
}

/** "重写一下简介": it goes on with another event each time, and leaves open what comes of it. */
function retellSummary({ script, place }: Instruction, wish: string): AppScript | undefined {
  // Takes the last sentence of each episode between the first and the last, so fewer than three
  // episodes leave no events and the wish is turned down. Leaving out the last one keeps the
  // ending untold.
  const events = script.episodes
    .slice(1, -1)
    .flatMap(({ description = "" }) => sentencesOf(description).slice(-1));
  if (place || events.length === 0 || !RETOLD.test(wish)) return undefined;
  const { description: former = "" } = script;
  // If no event is in the former text, findIndex gives -1 and the first is taken. After the last
  // of three, (2 + 1) % 3 leads back to the first.
  const next = events[(events.findIndex((event) => former.includes(event)) + 1) % events.length]!;
  // The idea stays on the first line and the event goes on the second, where plotIn in
  // changeGenre.ts looks for the plot.
  return { ...script, description: `${ideaOf(former)}。\n${next}而这，才只是开始。` };
}

/** "让乘客是个小女孩": what is true all along stands in the synopsis. */
function tellFact(
  { script, place }: Instruction,
  what: string,
  fact: string,
): AppScript | undefined {
  // What the fact is about must already occur somewhere in the script, or the sentence would
  // introduce a stranger. Characters are excluded by name, as are the words for parts of the
  // story.
  const isTold = JSON.stringify(script).includes(what);
  const isPart = PART_OF_STORY.test(what) || script.characters.some(({ name }) => name === what);
  if (place || !isTold || isPart || SAID_OF_TEXT.test(fact)) return undefined;
  return { ...script, description: `${script.description ?? ""}${what}是${asSentence(fact)}` };
}

function withSummary(
  { script, place, episodes, scene }: Instruction,
  change: (former: string) => string,
): AppScript | undefined {
  if (!place) return { ...script, description: change(script.description ?? "") };
  // A place without an episode would break the assertions below, so an instruction with a place
  // must bring at least one. Several episodes can't share one summary, and a scene isn't given one
  // here.
  const [episode, ...others] = episodes;
  return scene || others.length > 0
    ? undefined
    : withEpisode(script, episode!, { description: change(episode!.description ?? "") });
}
