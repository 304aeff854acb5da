import type { Draft, Scene } from "../../../scripts/Project";
import { patternOf } from "./patternOf";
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

/** Scenes that wait for the person's words: the first of the story, and all others. */
const BEGINNING = "开端";
const OWN = "自定";
const SHORTEST_TITLE = 2;
const LONGEST_TITLE = 12;

/** All that the writer has thought up, and how to find it again: by its event, and by its pictures. */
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

/** Whatever the writer has anybody say. */
const LINES = [...TALES, ...Object.values(IDEA_PLOTS)]
  .flatMap(({ scenes }) => scenes)
  .concat([...OCCASIONS, ...MOODS].flatMap(({ moments }) => moments))
  .flatMap(({ lines, again }) => [...lines, ...(again?.lines ?? [])])
  .map(({ words }) => words);
const PLAIN_LINES = LINES.join("\n");
const LINES_WITH_NAMES = LINES.map(patternOf).filter(({ source }) =>
  source.includes("[^。]{1,60}?"),
);

/** Somebody's line that the writer thought up, or a part of one. */
export const isWritersLine = (words: string): boolean =>
  PLAIN_LINES.includes(words) || LINES_WITH_NAMES.some((pattern) => pattern.test(words));

export interface Chapter {
  readonly genre: string;
  readonly overview: string;
  /** In the order of their parts. */
  readonly cast: readonly Player[];
  readonly title: string;
  readonly description: string;
  /** What the script's scenes say already. These say it in other words, as long as there are any. */
  readonly told?: string;
}

/** Something that happens in an episode, as its description says it. */
interface Event {
  readonly text: string;
  /** Only where the writer thought it up. */
  readonly moment?: Moment;
}

/** Writes the scenes of one episode: what its description says, whoever wrote that. */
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
    const players = next.own ? playersIn(next.own, cast) : cast;
    const scene = teller(taleOf(genre), idea, players).scene(next, index + 1);
    told.add(JSON.stringify(scene));
    return scene;
  });
}

/** The known scenes that a description tells of, and between them one for each other sentence. */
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

/** What somebody else than the writer says that happens. */
export const ownEventsIn = (description: string): readonly string[] =>
  eventsIn(description).flatMap(({ text, moment }) => (moment ? [] : text));

/** What an episode could be called by what happens in it. */
export function titlesFor(description: string): readonly string[] {
  const own = description
    .split(/[，。！？：“”]/)
    .filter(({ length }) => length > SHORTEST_TITLE && length < LONGEST_TITLE);
  return [...new Set([...knownTitlesFor(description), ...own])];
}

/** Those that the writer has thought up for what happens. */
export const knownTitlesFor = (description: string): readonly string[] =>
  eventsIn(description).flatMap(({ moment }) => moment?.title ?? []);

/** Whether a scene tells what a sentence of its episode's description says. */
export const isSceneOf = (sentence: string, { description = "" }: { description?: string }) =>
  description === sentence ||
  KNOWN.some(
    ({ gist, pictures }) =>
      gist.test(sentence) && pictures.some((picture) => picture.test(description)),
  );

/** What the person thought up happens in their words. */
export function ownMoment(own: string, told: Told, idea = ""): Moment {
  const isBeginning = idea.startsWith(own.replace(/。$/, ""));
  const fitting = isBeginning ? moodNamed(BEGINNING) : occasionIn(own);
  const moments = [fitting, moodNamed(OWN)].flatMap((kind) =>
    turned(kind?.moments ?? [], own.length),
  );
  const moment =
    moments.find((each) => !told.has(each)) ??
    moments.find((each) => !told.has(each, own)) ??
    moments[0]!;
  return { ...moment, place: placeIn(own) ?? ANYWHERE, own };
}

/** Begins with another one for another text. */
export const turned = <T>(list: readonly T[], count: number): T[] => {
  const start = count % (list.length || 1);
  return [...list.slice(start), ...list.slice(0, start)];
};
