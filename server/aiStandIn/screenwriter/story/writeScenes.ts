/*
 * Writes the scenes of an episode from its summary. `eventsIn` cuts the summary into gists of
 * ready-made scenes and sentences of the user's own. `writeScenes` gives each gist its `Moment`,
 * or the `again` version if that was told, and builds a scene with `ownMoment` for the rest.
 * `Told` collects what has been written, so each scene must be added before the next is chosen.
 */
import type { Draft, Scene } from "../../../scripts/Project";
import { ANY_WORDS, patternOf } from "./patternOf";
import { IDEA_PLOTS } from "./plotFor";
import { placeIn } from "./premise";
import { sentencesOf } from "./sentencesOf";
import {
  ANYWHERE,
  type Moment,
  moodNamed,
  MOODS,
  occasionIn,
  OCCASIONS,
  taleOf,
  TALES,
} from "./tales";
import { ideaOf, type Player, playersIn, teller } from "./teller";
import { Told } from "./Told";

const BEGINNING = "开端";
const OWN = "自定";
const SHORTEST_TITLE = 2;
const LONGEST_TITLE = 12;

/**
 * `OWN` and `BEGINNING` are left out because `ownMoment` picks their moments by name and not by a
 * gist.
 */
const KNOWN = [
  ...[...TALES, ...Object.values(IDEA_PLOTS)].flatMap(({ scenes }) => scenes),
  ...[...OCCASIONS, ...MOODS]
    .filter(({ name }) => name !== OWN && name !== BEGINNING)
    .flatMap(({ moments }) => moments),
].map((moment) => ({
  moment,
  gist: patternOf(moment.gist),
  pictures: [moment, moment.again].flatMap((telling) =>
    telling ? patternOf(telling.description) : [],
  ),
}));

const LINES = [...TALES, ...Object.values(IDEA_PLOTS)]
  .flatMap(({ scenes }) => scenes)
  .concat([...OCCASIONS, ...MOODS].flatMap(({ moments }) => moments))
  .flatMap(({ lines, again }) => [...lines, ...(again?.lines ?? [])])
  .map(({ words }) => words);
/**
 * The line breaks keep a fragment from matching across two neighbouring lines.
 */
const PLAIN_LINES = LINES.join("\n");
// Lines with hardly more than a name would match many lines that users wrote.
const LINES_WITH_NAMES = LINES.map(patternOf).filter(
  ({ source }) =>
    source.includes(ANY_WORDS) && /\p{Script=Han}{2}/u.test(source.replaceAll(ANY_WORDS, "")),
);

/** Guesses whether a line comes from a ready-made scene. */
export const isWritersLine = (words: string): boolean =>
  PLAIN_LINES.includes(words) || LINES_WITH_NAMES.some((pattern) => pattern.test(words));

export interface Chapter {
  readonly genre: string;
  readonly overview: string;
  readonly cast: readonly Player[];
  readonly title: string;
  readonly description: string;
  /** The text of the script so far. */
  readonly told?: string;
}

interface Event {
  readonly text: string;
  readonly moment?: Moment;
}

/**
 * If the caller passes `told`, `chapter.told` isn't read, so a shared `Told` must already hold the
 * earlier script.
 */
export function writeScenes(
  chapter: Chapter,
  told = new Told([chapter.told ?? ""]),
): Draft<Scene>[] {
  const { genre, overview, cast, title, description } = chapter;
  const idea = ideaOf(overview);
  return eventsIn(description || `${title}。`).map(({ text, moment }, index) => {
    const next =
      [moment, moment?.again].find((telling) => telling && !told.has(telling)) ??
      ownMoment(text, told, idea);
    // In an own scene, the people whom the text names take the first letters. A ready-made scene
    // needs the cast's order, since its letters belong to fixed parts.
    const players = next.own ? playersIn(next.own, cast) : cast;
    const scene = teller(taleOf(genre), idea, players).scene(next, index + 1);
    told.add(JSON.stringify(scene));
    return scene;
  });
}

/**
 * Each gist is looked for once, and the matches are sorted by position, so that the text between
 * two neighbours can be cut out as own sentences.
 */
function eventsIn(description: string): Event[] {
  const found = KNOWN.map(({ moment, gist }) => ({ moment, match: gist.exec(description) }))
    .flatMap(({ moment, match }) =>
      match
        ? { moment, text: match[0], start: match.index, end: match.index + match[0].length }
        : [],
    )
    .toSorted((one, other) => one.start - other.start);

  const own = (from: number, to?: number) =>
    sentencesOf(description.slice(from, to)).map((text) => ({ text }));
  const events = found.flatMap((event, index) => [
    ...own(found[index - 1]?.end ?? 0, event.start),
    event,
  ]);
  return [...events, ...own(found.at(-1)?.end ?? 0)];
}

export const ownEventsIn = (description: string): readonly string[] =>
  eventsIn(description).flatMap(({ text, moment }) => (moment ? [] : text));

export function titlesFor(description: string): readonly string[] {
  // Pieces of 3 to 11 characters can serve as titles.
  const own = description
    .split(/[，。！？：“”]/)
    .filter(({ length }) => length > SHORTEST_TITLE && length < LONGEST_TITLE);
  return [...new Set([...knownTitlesFor(description), ...own])];
}

export const knownTitlesFor = (description: string): readonly string[] =>
  eventsIn(description).flatMap(({ moment }) => moment?.title ?? []);

/**
 * `pictures` also holds the description of the `again` version, so a retold scene still belongs to
 * its sentence.
 */
export const isSceneOf = (sentence: string, { description = "" }: { description?: string }) =>
  description === sentence ||
  KNOWN.some(
    ({ gist, pictures }) =>
      gist.test(sentence) && pictures.some((picture) => picture.test(description)),
  );

export function ownMoment(own: string, told: Told, idea = ""): Moment {
  // `ideaOf` removes the final "。" from the idea, so it has to go here too, or a one-sentence idea
  // would never match.
  const isBeginning = idea.startsWith(own.replace(/。$/, ""));
  const fitting = isBeginning ? moodNamed(BEGINNING) : occasionIn(own);
  // The text's length picks the starting moment, so the same text starts at the same one: with 4
  // moments and 9 characters, at index 1. Each kind is turned separately, which keeps the fitting
  // moments before the general ones.
  const moments = [fitting, moodNamed(OWN)].flatMap((kind) =>
    turned(kind?.moments ?? [], own.length),
  );
  // If every moment was told in both senses, the first one is repeated, so `OWN` needs at least
  // one moment.
  const moment =
    moments.find((each) => !told.has(each)) ??
    moments.find((each) => !told.has(each, own)) ??
    moments[0]!;
  return { ...moment, place: placeIn(own) ?? ANYWHERE, own };
}

/** Moves the first item to the end, `count` times. */
export const turned = <T>(list: readonly T[], count: number): T[] => {
  // For an empty list, `|| 1` avoids a remainder by zero, which would be `NaN`.
  const start = count % (list.length || 1);
  return [...list.slice(start), ...list.slice(0, start)];
};
