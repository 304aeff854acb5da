/*
 * Extends a script by whole episodes, either by a number of them or up to a total. An order with a
 * mood, or with no wish at all, draws on the moments of the tales, while a subject in the person's
 * words becomes the description itself. Both ways end in withEpisodes, which numbers the episodes
 * and leaves them without scenes. A handler gives undefined where the order isn't one for it, and
 * throws where it is understood but can't be carried out.
 */
import { randomUUID } from "node:crypto";
import { Refusal } from "../../Refusal";
import { SAID_OF_TEXT } from "../saidOfText";
import { readNumber } from "../story/numbers";
import { asSentence } from "../story/sentencesOf";
import { type Moment, moodNamed } from "../story/tales";
import { titlesFor } from "../story/writeScenes";
import { fittingMoments, heroOf, moodAlone, momentsFor, tellerFor } from "./addScenes";
import { type AppEpisode, type AppScript, nextNumber } from "./AppScript";
import { Declined } from "./Declined";
import { eventIn } from "./eventIn";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

export const EPISODE_FORMS: readonly Form[] = [
  [
    "(最后)?(再|多|继续|接着|新)*(写|加|来|续写?){数}集(，?(番外|特别)篇?)?(，?让?{…})?",
    addEpisode,
    "再写两集",
    "加一集番外，讲林夏第一次见到大海",
    "再加一集，讲一年以后渔港重新开张",
  ],
  ["把?(剧本)?(一共|总共)?(改成|写|要|有)?{数}集", countEpisodes, "改成七集", "一共写八集"],
];

/** What an episode tells that somebody orders with "讲". */
const SHORTEST_STORY = 5;

/** "再写一集，讲林夏第一次见到大海", "再来一集搞笑的", or whatever the writer thinks of. */
function addEpisode(
  { script, place, words }: Instruction,
  count: string,
  wish: string,
): AppScript | undefined {
  const wished = readNumber(count);
  if (place) return undefined;
  // "写七集" for a script of five means a total, so it isn't taken here; "再写两集" doesn't begin with 写
  // and adds two.
  if (!wish) return isWhole(words, wished, script) ? undefined : withMore(script, wished);
  const mood = moodAlone(wish);
  if (mood) return withMoments(script, momentsFor(script, mood), wished);
  const description = eventIn(wish, script) ?? subjectIn(wish, script);
  if (!description) return undefined;
  // One subject can't be shared out among several episodes, so the person is asked to give them
  // singly.
  if (wished > 1) throw oneByOne(script);
  return withEpisodes(script, [{ ...titled(description), description }]);
}

/**
 * Without a title the key is left out altogether: an undefined one would overwrite the "第N集" that
 * withEpisodes puts in first.
 */
function titled(description: string): Partial<AppEpisode> {
  const [title] = titlesFor(description);
  return title ? { title } : {};
}

/** "写七集" tells how many there are to be, unless there are more already. */
const isWhole = (words: string, count: number, { episodes }: AppScript) =>
  words.startsWith("写") && count > episodes.length;

/** "改成七集": adds those that are missing. */
function countEpisodes({ script, place }: Instruction, count: string): AppScript | undefined {
  // With five episodes, "改成七集" adds two and "改成五集" adds none; "改成三集" is refused, because whole
  // episodes can't be taken away here.
  const [wished, present] = [readNumber(count), script.episodes.length];
  if (place || wished === 0) return undefined;
  if (wished < present)
    throw new Refusal(
      422,
      `现在有 ${present} 集，整集还删不了。要少几集，请说：重写大纲，改成${count}集`,
    );
  return withMore(script, wished - present);
}

const withMore = (script: AppScript, count: number): AppScript =>
  withMoments(script, [...momentsFor(script, moodNamed("反转")), ...fittingMoments(script)], count);

function withMoments(script: AppScript, moments: readonly Moment[], count: number): AppScript {
  // Too few moments decline the whole order, so nobody gets fewer episodes than they asked for.
  if (moments.length < count) throw oneByOne(script);
  const { tell } = tellerFor(script);
  const told = moments.slice(0, count);
  return withEpisodes(
    script,
    told.map(({ title, gist }) => ({ title, description: tell(gist) })),
  );
}

const oneByOne = (script: AppScript) =>
  new Declined("请一集一集地说要讲什么", `再写一集，讲${heroOf(script)}第一次见到大海`);

function withEpisodes(script: AppScript, texts: readonly Partial<AppEpisode>[]): AppScript {
  const next = nextNumber(script);
  const added = texts.map((told, index) => ({
    id: `new_${randomUUID().slice(0, 8)}`,
    episodeNumber: next + index,
    title: `第${next + index}集`,
    ...told,
    scenes: [],
  }));
  return { ...script, episodes: [...script.episodes, ...added] };
}

/** "秦墨的过去", "一年以后渔港重新开张" */
function subjectIn(wish: string, { characters }: AppScript): string | undefined {
  // A character's name followed by 的 makes even a short wish a story: "林夏的梦" has four characters
  // and still counts. The name is taken out before SAID_OF_TEXT is tried, so that it can't set
  // that off.
  const who = characters.find(({ name }) => name && wish.startsWith(`${name}的`))?.name ?? "";
  const isStory = who || wish.length >= SHORTEST_STORY;
  return isStory && !SAID_OF_TEXT.test(wish.replace(who, "")) ? asSentence(wish) : undefined;
}
