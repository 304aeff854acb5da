/*
 * Turns a request into a title, an overview, characters and episode summaries. `outlineOf` settles
 * the plot and the cast, lets `chaptersOf` spread the plot's scenes over the episodes, and puts
 * the idea's own events around them. A summary joins early events, scene gists and endings in that
 * order. `writeScenes` later finds the scenes by these gists, so their wording must reach the
 * summary just as `tell` gives it.
 */
import { Dice } from "../../../media/Dice";
import { genderOf } from "../people/genderOf";
import { castFor, type Character, recast } from "./castFor";
import { literal } from "./patternOf";
import { LEAD } from "./peopleIn";
import { isSubject, plotFor } from "./plotFor";
import { premiseOf } from "./premise";
import { readWish, type Wish } from "./readWish";
import { asSentence, sentencesOf } from "./sentencesOf";
import { ANYWHERE, type Moment, type Mood, moodNamed, type Tale } from "./tales";
import { teller } from "./teller";

export interface Outline {
  readonly title: string;
  readonly overview: string;
  readonly genre: string;
  readonly characters: readonly Character[];
  readonly episodes: readonly {
    readonly episode_number: number;
    readonly title: string;
    readonly summary: string;
  }[];
}

const SCENES_PER_EPISODE = 2;

/** A text must be longer than this to count as an event. */
const SHORTEST_EVENT = 5;

/** Finds a title at the beginning of an idea, such as "霸道总裁爱上我". */
const HEADLINE =
  /^(?:有?一[个位名只家间]|我(?=[爸妈爷奶外姥]))?(?!我|有?一[个位名只家间]|有个|背景|时间|地点|[^，]*(?:时期|年代|年间)，|.*(?:[他她]|[和与]一[个位名只]|[男女]主|主角|主人公|故事))([\p{L}\p{N}]{4,14})(?=\p{P}|$)/u;

const SETTING = /^故事发生在[^，]+$/;
const LATER = /^(?:后来|结果|没想到|谁知)/;
const ENDING = /^(?:最后|最终|终于)/;
const SAID_OF_ENDING = /(?:故事)?(?:结局|结尾)(?:就?是|要|：|:|(?=[他她两]))/g;

/** Quiet scenes come only after this many others. */
const FIRST_GAP = 3;

export const writeOutline = (request: string): Outline => outlineOf(readWish(request), request);

export function outlineOf(wish: Wish, seed: string): Outline {
  const { idea = "", episodeCount, names, characters } = wish;
  const known = characters?.map(({ name }) => name) ?? names;
  const tale = wish.plot ?? plotFor(wish.tale, idea, known);
  // The cast, the title and the quiet scenes draw from the same dice in this order, so an added or
  // skipped roll can change the later picks.
  const dice = new Dice(seed);
  const cast = characters ?? castFor(tale, dice, idea, names);
  const { tell } = teller(wish.tale, idea, cast);
  const beginning = idea ? namingLeads(idea, cast) : tell(tale.opener);
  const headline = premiseOf(idea).thing ? undefined : HEADLINE.exec(idea)?.[1];
  const title = wish.title ?? headline ?? tell(dice.pick(tale.titles));
  const chapters = withEnding(chaptersOf(tale, episodeCount, dice), wish.ending);
  const events = eventsByEpisode(beginning, wish);
  // The beginning must stay the overview's first line, because `ideaOf` reads the idea back from
  // there.
  return {
    title,
    overview: `${asSentence(beginning)}\n${tell(tale.logline)}`,
    genre: tale.genre,
    characters: characters
      ? recast(tale, characters, tell)
      : cast.map((player) => ({ ...player, description: tell(player.description) })),
    episodes: chapters.map((scenes, index) => ({
      episode_number: index + 1,
      title: scenes.at(-1)!.title,
      summary: [
        ...events[index]!.first,
        ...scenes.map(({ gist }) => tell(gist)),
        ...events[index]!.last,
      ].join(""),
    })),
  };
}

/**
 * Endings go to `last`, so that they follow the scenes' gists. The last episode also takes the
 * wish's events for any later index, so none is lost if there are more entries than episodes.
 */
function eventsByEpisode(beginning: string, { episodeCount, events: own = [] }: Wish) {
  const told = isSubject(beginning) ? [] : eventsOf(beginning, episodeCount);
  return Array.from({ length: episodeCount }, (_, index) => {
    const here = told.filter(({ episode }) => episode === index).map(({ text }) => text);
    const isLast = index === episodeCount - 1;
    return {
      first: here.filter((text) => !ENDING.test(text)).map(asSentence),
      last: [
        ...here.filter((text) => ENDING.test(text)).map(asSentence),
        ...(isLast ? own.slice(index).flat() : (own[index] ?? [])),
      ],
    };
  });
}

/**
 * `LEAD` must not contain a capturing group, since the replacements below count the names as `$1`
 * and `$2`.
 */
const CALLED = `${LEAD}(?:的?名字)?(?:叫做?|名叫|是叫)(\\p{L}+)`;
const NAMED = new RegExp(`${CALLED}(?:，(?=[是被在有想从把因却会爱]))?`, "gu");
/** Matches "女主叫许诺，男主叫江川，两个人" in "女主叫许诺，男主叫江川，两个人是死对头". */
const BOTH_NAMED = new RegExp(`${CALLED}，${CALLED}(?:，(?:两个?人|[他她]们俩?|俩人))?`, "gu");
/** Matches "，男主叫顾北辰" at the end of a sentence. */
const NAME_ALONE = new RegExp(`，${NAMED.source}(?=[。！]|$|，[男女反配])`, "gu");

function namingLeads(idea: string, cast: readonly Character[]): string {
  const [hero = "", partner = ""] = cast.map(({ name }) => name);
  const [heroine = hero, man = partner] = (["女", "男"] as const).map(
    (gender) => cast.slice(0, 2).find((character) => genderOf(character) === gender)?.name,
  );
  // The order matters. "结局是" becomes "最后" so that `eventsOf` sees an ending. Pairs go before
  // single names, and a trailing "，男主叫顾北辰" is removed before `NAMED` could leave its name behind.
  // "男女主" goes before "女主", or its "男" would be left over.
  return (
    idea
      .replace(SAID_OF_ENDING, "最后")
      .replace(BOTH_NAMED, "$1和$2")
      .replace(NAME_ALONE, "")
      .replace(NAMED, "$1")
      .replace(/男女主角?/g, `${hero}和${partner}`)
      .replace(/女主角?/g, heroine)
      .replace(/男主角?/g, man)
      // "主角是条狗" stays, so that it doesn't become "狗狗是条狗".
      .replace(new RegExp(`(?:主人公|主角)(?!是.{0,2}${literal(hero.slice(0, 1))})`, "g"), hero)
  );
}

/** Text that begins with "后来" waits for the middle, and text that begins with "最后" for the last episode. */
function eventsOf(idea: string, episodeCount: number) {
  // The earliest episode for the next event. Each event moves on by one episode until the last,
  // where the remaining ones gather.
  let next = 0;
  return sentencesOf(idea)
    .flatMap((sentence) => sentence.split(/，(?=后来|最后|最终|终于|结果|没想到|谁知|结局)/))
    .filter((text) => text.length > SHORTEST_EVENT && !SETTING.test(text))
    .map((text) => {
      // With 8 episodes, "后来" waits for index 4. "最后" asks for index 8, which the next line limits
      // to 7.
      const earliest = ENDING.test(text) ? episodeCount : LATER.test(text) ? episodeCount / 2 : 0;
      const episode = Math.min(Math.max(next, Math.floor(earliest)), episodeCount - 1);
      next = episode + 1;
      return { text, episode };
    });
}

function chaptersOf(tale: Tale, count: number, dice: Dice): Moment[][] {
  const { scenes } = tale;
  const gaps = scenes.length - FIRST_GAP;
  // With 8 scenes and 5 episodes, 5 * 2 - 8 = 2 quiet scenes are wanted. `gapOf` puts them before
  // the scenes at index 5 and 7. If there are more episodes than scenes, all quiet scenes are used
  // instead.
  const wanted = Math.min(Math.max(count * SCENES_PER_EPISODE - scenes.length, 0), gaps);
  const quiet = quietMoments(tale, dice).slice(0, count > scenes.length ? undefined : wanted);
  // The last quiet scene comes right before the tale's last scene.
  const gapOf = (index: number) =>
    scenes.length - 1 - Math.floor(((quiet.length - 1 - index) * gaps) / quiet.length);
  // A quiet scene shares a step with the tale's scene after it, so the two stay in one episode
  // unless the steps are split up below.
  const steps = scenes.map((scene, gap) => [
    ...quiet.filter((_, index) => gapOf(index) === gap),
    scene,
  ]);
  const parts = count > scenes.length ? steps.flat().map((scene) => [scene]) : steps;
  // Neighbouring slices share this rounded border, so no part is lost or told twice. 8 parts in 5
  // episodes start at 0, 2, 3, 5 and 6.
  const start = (index: number) => Math.round((index * parts.length) / count);
  return Array.from({ length: count }, (_, index) =>
    parts.slice(start(index), start(index + 1)).flat(),
  ).filter((chapter) => chapter.length > 0);
}

function withEnding(chapters: readonly Moment[][], mood?: Mood): readonly Moment[][] {
  const told = new Set(chapters.flat());
  // Scenes are compared by identity, so a moment that is already among the chapters isn't added
  // again.
  const moment = mood?.moments.find((each) => !told.has(each));
  const last = chapters.at(-1);
  if (!mood || !moment || !last) return chapters;
  // A sad ending replaces the tale's last scene, while other endings follow it.
  const before = mood.name === "悲伤" ? last.slice(0, -1) : last;
  return [...chapters.slice(0, -1), [...before, moment]];
}

function quietMoments({ cast, scenes }: Tale, dice: Dice): Moment[] {
  const closeness = cast[1]!.role === "哥哥" ? ["争吵"] : ["争吵", "甜蜜"];
  const calm = ["搞笑", "温暖", "平静"]
    .flatMap((name) => moodNamed(name).moments)
    // Scenes that can happen anywhere come first, since the others may not suit the story.
    .map((moment) => ({ moment, rank: dice.roll() + (moment.place === ANYWHERE ? 0 : 1) }))
    .toSorted((one, other) => one.rank - other.rank)
    .map(({ moment }) => moment);
  // The calm scenes are shuffled, but these come after them in their own order, so they are used
  // only when the calm ones run out.
  return [...calm, ...closeness.flatMap((name) => moodNamed(name).moments)].filter(
    (moment) => !scenes.includes(moment),
  );
}
