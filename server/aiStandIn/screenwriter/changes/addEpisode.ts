/*
 * Adds episodes to the end of the script, with a title and a description but without scenes.
 * `addEpisode` takes requests for more episodes, with or without a story, and `countEpisodes`
 * those for a total. If the user gives no story, moments fitting the script supply the texts. Both
 * ways end in `withEpisodes`, which numbers the new episodes. `undefined` hands the request on to
 * the next form.
 */
import { randomUUID } from "node:crypto";
import { Refusal } from "../../../Refusal";
import { readNumber } from "../../../readNumber";
import { type Moment, moodNamed } from "../story/tales";
import { Told } from "../story/Told";
import { ownMoment, titlesFor } from "../story/writeScenes";
import { tellerFor } from "./addMoment";
import { type AppEpisode, type AppScript, nextNumber } from "./AppScript";
import { Declined } from "./Declined";
import { storyIn } from "./eventIn";
import { heroOf } from "./exampleOf";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { fittingMoments, momentsFor } from "./momentsFor";
import { moodAlone } from "./moodAlone";

export const EPISODE_FORMS: readonly Form[] = [
  [
    "(最后)?(再|多|继续|接着|新)*(写|加|来|续写?){数}集(，第?(数)集)?(，?(番外|特别)篇?)?(，?让?{[^《]+})?",
    addEpisode,
    "再写两集",
    "加一集番外，讲林夏第一次见到大海",
    "再加一集，讲一年以后渔港重新开张",
  ],
  ["把?(剧本)?(一共|总共)?(改成|写|要|有)?{数}集", countEpisodes, "改成七集", "一共写八集"],
];

function addEpisode(instruction: Instruction, count: string, wish: string): AppScript | undefined {
  const { script, place, words } = instruction;
  const wished = readNumber(count);
  if (place) return undefined;
  // "写七集" in a script of five means seven in all, so it is left to `countEpisodes`, which adds
  // two. "写三集" in the same script adds three.
  if (!wish) return isWhole(words, wished, script) ? undefined : withMore(script, wished);
  const mood = moodAlone(wish);
  if (mood) return withMoments(script, momentsFor(script, mood), wished);
  const stories = wish.split(EACH).filter(Boolean);
  // Each story is added by a call of its own, on the script that already has the episodes before
  // it, so the numbers go on. This needs as many stories as episodes; one story for several
  // episodes is declined below.
  if (wished > 1 && stories.length === wished)
    return stories.reduce<AppScript | undefined>(
      (grown, story) => grown && addEpisode({ ...instruction, script: grown }, "1", story),
      script,
    );
  const description = storyIn(wish, script);
  if (!description) return undefined;
  if (wished > 1)
    throw new Declined("请一集一集地说要讲什么", `再写一集，讲${description.replace(/。$/, "")}`);
  return withEpisodes(script, [{ title: titleOf(description), description }]);
}

/** Separates the stories in "一集讲女儿长大，一集讲他们老了". */
const EACH = /(?:^|[，和、])(?:第?[一二两三四]集|另外?一集|还有一集|再一集)(?:是|讲|写|，)*/;

export const titleOf = (description: string): string =>
  titlesFor(description)[0] ?? ownMoment(description, new Told([])).title;

/** Whether "写七集" means seven in all, and not seven more. */
const isWhole = (words: string, count: number, { episodes }: AppScript) =>
  words.startsWith("写") && count > episodes.length;

/** Adds the missing episodes for "改成七集". */
function countEpisodes({ script, place }: Instruction, count: string): AppScript | undefined {
  // A total equal to the present count passes and adds nothing. A smaller one is refused, and zero
  // isn't taken as a request.
  const [wished, present] = [readNumber(count), script.episodes.length];
  if (place || wished === 0) return undefined;
  if (wished < present)
    throw new Refusal(
      422,
      `现在有 ${present} 集，整集还删不了。要少几集，请说：重写大纲，改成${count}集`,
    );
  return withMore(script, wished - present);
}

/**
 * Turns of the story come first; the other fitting moments are used only when those run out.
 */
const withMore = (script: AppScript, count: number): AppScript =>
  withMoments(script, [...momentsFor(script, moodNamed("反转")), ...fittingMoments(script)], count);

function withMoments(script: AppScript, moments: readonly Moment[], count: number): AppScript {
  // Declines rather than adding fewer episodes than the user asked for.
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

/**
 * Appends, unlike the function of the same name in AppScript.ts, which changes existing episodes.
 * If the highest number is 5, two texts become episodes 6 and 7. The order of the fields matters:
 * `told` can replace the default title, but not the empty `scenes`.
 */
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
