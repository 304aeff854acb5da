import { Dice } from "../../media/Dice";
import { plotFor } from "./plotFor";
import { premiseOf } from "./premise";
import { readWish, type Wish } from "./readWish";
import { ANYWHERE, type Moment, moodNamed, type Tale } from "./tales";
import { teller } from "./teller";
import { asSentence, sentencesOf } from "./sentencesOf";

export interface Outline {
  readonly title: string;
  readonly overview: string;
  readonly genre: string;
  readonly characters: readonly {
    readonly name: string;
    readonly role: string;
    readonly description: string;
    readonly tags: readonly string[];
  }[];
  readonly episodes: readonly {
    readonly episode_number: number;
    readonly title: string;
    readonly summary: string;
  }[];
}

const SCENES_PER_EPISODE = 2;

/** A shorter idea names a subject, and nothing that could happen in a scene. */
const SHORTEST_EVENT = 6;

/** "霸道总裁爱上我": an idea often begins with a title, unless it only presents somebody. */
const HEADLINE =
  /^(?:一[个位名])?(?!一[个位名]|.*(?:[男女]主|主角|主人公|故事))([\p{L}\p{N}]{4,14})(?=\p{P}|$)/u;

/** Before this scene, people don't know each other well enough for quiet moments. */
const FIRST_GAP = 3;

/** Writes a story's outline. The same request always gets the same story. */
export const writeOutline = (request: string): Outline => outlineOf(readWish(request), request);

export function outlineOf(wish: Wish, seed: string): Outline {
  const { idea, episodeCount, names } = wish;
  const tale = wish.plot ?? plotFor(wish.tale, idea);
  const dice = new Dice(seed);
  const cast = castOf(tale, dice, names);
  const { tell } = teller(wish.tale, idea ?? "", cast);
  const beginning = idea ?? tell(tale.opener);
  const { hero, thing } = premiseOf(idea ?? "");
  const headline = thing ? undefined : HEADLINE.exec(idea ?? "")?.[1];
  const events = sentencesOf(beginning).filter(({ length }) => length > SHORTEST_EVENT);
  return {
    title: wish.title ?? headline ?? tell(dice.pick(tale.titles)),
    overview: `${asSentence(beginning)}\n${tell(tale.logline)}`,
    genre: tale.genre,
    characters: cast.map((player, index) => ({
      ...player,
      description: `${index === 0 && hero ? `${hero}。` : ""}${tell(player.description)}`,
    })),
    episodes: chaptersOf(tale, episodeCount, dice).map((scenes, index) => ({
      episode_number: index + 1,
      title: scenes.at(-1)!.title,
      // The idea is told sentence by sentence, an episode each; the last one tells the rest.
      summary: [
        ...events.slice(index, index + 1 < episodeCount ? index + 1 : undefined).map(asSentence),
        ...scenes.map(({ gist }) => tell(gist)),
      ].join(""),
    })),
  };
}

function castOf({ cast }: Tale, dice: Dice, wishedNames: readonly string[]) {
  // The names at one place in the lists belong together.
  const set = dice.pick(cast[0]!.names.map((_, index) => index));
  return cast.map(({ names, ...part }, index) => {
    const surname = part.role === "哥哥" ? wishedNames[0]?.[0] : undefined;
    const name = surname ? surname + names[set]!.slice(1) : names[set]!;
    return { ...part, name: wishedNames[index] || name };
  });
}

/**
 * Cuts a tale into as many episodes as are wanted. Each ends with a scene of the tale, which leaves
 * something open; where there are many, quieter scenes come between.
 */
function chaptersOf(tale: Tale, count: number, dice: Dice): Moment[][] {
  const { scenes } = tale;
  const gaps = scenes.length - FIRST_GAP;
  const wanted = Math.min(Math.max(count * SCENES_PER_EPISODE - scenes.length, 0), gaps);
  const quiet = quietMoments(tale, dice).slice(0, count > scenes.length ? undefined : wanted);
  // The last of them comes before the ending.
  const gapOf = (index: number) =>
    scenes.length - 1 - Math.floor(((quiet.length - 1 - index) * gaps) / quiet.length);
  const steps = scenes.map((scene, gap) => [
    ...quiet.filter((_, index) => gapOf(index) === gap),
    scene,
  ]);
  const parts = count > scenes.length ? steps.flat().map((scene) => [scene]) : steps;
  const start = (index: number) => Math.round((index * parts.length) / count);
  return Array.from({ length: count }, (_, index) =>
    parts.slice(start(index), start(index + 1)).flat(),
  ).filter((chapter) => chapter.length > 0);
}

function quietMoments({ cast, scenes }: Tale, dice: Dice): Moment[] {
  const closeness = cast[1]!.role === "哥哥" ? ["争吵"] : ["争吵", "甜蜜"];
  const calm = ["搞笑", "温暖", "平静"]
    .flatMap((name) => moodNamed(name).moments)
    // Those that need a place of their own may not fit everywhere: they come last.
    .map((moment) => ({ moment, rank: dice.roll() + (moment.place === ANYWHERE ? 0 : 1) }))
    .toSorted((one, other) => one.rank - other.rank)
    .map(({ moment }) => moment);
  return [...calm, ...closeness.flatMap((name) => moodNamed(name).moments)].filter(
    (moment) => !scenes.includes(moment),
  );
}
