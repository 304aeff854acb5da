/*
 * Follows the orders of a message one after the other and answers with the script's texts and only
 * those episodes that differ. The message is first completed from former talk and split into
 * orders; each then works on the result of the one before and may inherit the place that one
 * named. What can't be done is thrown as a Refusal, so a single failing order stops the whole
 * message. Its advice may end with an example, which is first tried out on the script.
 */
import { Refusal } from "../../Refusal";
import { ordersNothing } from "../ordersNothing";
import { adviceFor, limitFor } from "./adviceFor";
import {
  type AppScript,
  formerTalk,
  isSame,
  readScript,
  refuseTooLong,
  unwritten,
} from "./AppScript";
import { asBefore } from "./asBefore";
import { CHANGES } from "./changes";
import { Declined } from "./Declined";
import { type Instruction, readInstruction } from "./Instruction";
import { instructionsIn } from "./instructionsIn";
import { nameThem } from "./nameThem";
import { quotePeople } from "./quotePeople";
import { quoteSpeech } from "./quoteSpeech";

/** "第2集第1场改到医院，时间改成晚上" */
const OF_SCENE = /^(?:把|将)?(?:时间|地点)/;
/** "第2集甜一点，然后让林夏唱首歌": not what may be of the whole script, or of somebody. */
const OF_EPISODE =
  /^(?!.*(?:标题|[片剧]名|题目|名字|改?叫|角色|人物|类型|题材|整|全|剧|所有|每|[改换变][成为名到]|[加有添]一?[个位名只]))(?:然后|再|顺便|并且?|最后|还有|另外|同时)*(?:[让加来写删]|[^，]+[点些]$)/;
const NAMES_PLACE = /第.{1,3}[集话场]|最后一[集场]|结局/;
/**
 * Looks only before the first opening quote, so that 台词 or 旁白 within quoted words doesn't make
 * this an order about lines.
 */
const OF_LINES = /^[^“]*(?:台词|对[白话]|旁白|独白)/;
const LONGEST_QUOTE = 40;
/** Each instruction goes through the whole script, and the server answers nobody else meanwhile. */
const MOST_INSTRUCTIONS = 10;

/** Each is followed first, to see whether it works. */
const MOST_EXAMPLES = 5;

/** Changes a script as told, and gives its texts with those episodes that changed. */
export function rewriteScript(sent: unknown, instructions: string) {
  const script = readScript(sent);
  refuseTooLong(JSON.stringify(script).length);
  const { episodes, ...texts } = changed(
    script,
    ordersIn(asBefore(instructions, sent), script, formerTalk(sent, instructions)),
  );
  // Episodes are compared by index with the script as read. A sixth one added to five finds
  // nothing at its index and is sent, while a new title alone leaves the list empty.
  return {
    title: texts.title,
    overview: texts.description,
    genre: texts.genre,
    characters: texts.characters,
    episodes: episodes
      .filter((episode, index) => !isSame(episode, script.episodes[index]))
      .map(({ episodeNumber, id, title, description, scenes }) => ({
        episode_number: episodeNumber,
        id,
        title,
        summary: description,
        scenes,
      })),
  };
}

/** With what belongs together between quotes, so that it stays so. */
export const ordersIn = (text: string, script: AppScript, former = ""): readonly string[] =>
  instructionsIn(quotePeople(nameThem(quoteSpeech(text, script), script, former), script));

/** Follows all of the instructions, or none, and then says which one is to blame. */
function changed(script: AppScript, instructions: readonly string[]): AppScript {
  const idle = instructions.find(ordersNothing);
  if (idle !== undefined || instructions.length === 0) {
    // Blames the first clause that orders nothing, or the entire order if no clause does so by
    // itself. Without any order there is nothing to quote, hence “这句话”.
    const clause = idle?.split("，").find(ordersNothing) ?? idle;
    const said = clause ? `“${shortened(clause)}”` : "这句话";
    throw new Refusal(422, `${said}没有说要改什么，所以剧本没有改动。想改哪里，请直接说`);
  }
  if (instructions.length > MOST_INSTRUCTIONS)
    throw new Refusal(422, `一次最多改 ${MOST_INSTRUCTIONS} 处，请分几次说`);
  let result = script;
  let place = "";
  for (const said of instructions) {
    const text = placed(said, place);
    try {
      const instruction = readInstruction(result, text);
      // Once an order has named a place, the later ones need one too, their own or the one that
      // placed() puts in front. Otherwise the order could be meant for that place or for
      // everything.
      if (place && !instruction.place)
        throw new Refusal(422, `“${text}”是说${place}，还是整部剧？请分开告诉我`);
      place = instruction.place;
      result = follow(instruction, text);
    } catch (problem) {
      if (!(problem instanceof Refusal)) throw problem;
      // Examples are tried on the script as it came, not on the result so far, because the earlier
      // orders are dropped together with this one.
      const advice = withExample(problem, script);
      throw new Refusal(422, instructions.length > 1 ? withBlame(advice, shortened(text)) : advice);
    }
  }
  // Judged after the last order, since one order can undo another.
  if (isSame(result, script)) throw new Refusal(422, "剧本里已经是这样了，没有需要改的地方");
  return result;
}

/** Whoever has named a place goes on about it. */
function placed(said: string, place: string): string {
  // Time and location belong to a scene, so the full place is kept: after “第2集第1场”, “时间改成晚上”
  // becomes “第2集第1场时间改成晚上”.
  if (OF_SCENE.test(said)) return place + said;
  const goesOn = place && !NAMES_PLACE.test(said) && OF_EPISODE.test(said);
  // Cut back to the episode: after “第2集第1场”, “然后让林夏唱首歌” becomes “第2集让林夏唱首歌”. A leading 最后 is not
  // stripped.
  return goesOn
    ? place.replace(/(?<=[集话]).*/, "") +
        said.replace(/^(?:然后|再|顺便|并且?|还有|另外|同时)+/, "")
    : said;
}

function follow(instruction: Instruction, text: string): AppScript {
  // This also holds when no episode is concerned, which is why an empty object stands in for the
  // first one.
  if (OF_LINES.test(text) && instruction.episodes.every(({ scenes }) => scenes.length === 0))
    throw unwritten(instruction.place || "剧本", instruction.episodes[0] ?? {});
  // The first form that gives a result wins, so the order within CHANGES decides between forms
  // that both fit.
  for (const form of CHANGES.flat()) {
    const result = form.follow(instruction);
    if (result) return result;
  }
  const limit = limitFor(text);
  if (limit) throw new Refusal(422, limit);
  const [advice, ...examples] = adviceFor(instruction, text);
  throw new Declined(advice, ...examples);
}

function withExample(problem: Refusal, script: AppScript): string {
  const examples = problem instanceof Declined ? problem.examples : [];
  const example = examples.slice(0, MOST_EXAMPLES).find((each) => works(script, each));
  return example ? `${problem.message}，比如：${example}` : problem.message;
}

function works(script: AppScript, example: string): boolean {
  // A usable example is exactly one order that changes something. It goes straight to follow(), so
  // a refusal here only means that the next example is tried, and no advice is sought for it.
  const [said = "", ...others] = ordersIn(example, script);
  if (others.length > 0 || ordersNothing(said)) return false;
  try {
    return !isSame(follow(readInstruction(script, said), said), script);
  } catch (problem) {
    if (problem instanceof Refusal) return false;
    throw problem;
  }
}

/** Of several wishes, the others must be said again. */
const withBlame = (problem: string, said: string) =>
  `${problem.includes(said) ? "" : `“${said}”：`}${problem}。一起说的其他改动也没有做，请分开再说一遍`;

const shortened = (text: string) =>
  text.length > LONGEST_QUOTE ? `${text.slice(0, LONGEST_QUOTE)}…` : text;
