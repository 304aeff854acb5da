import type { Draft, Scene } from "../Project";
import { ANYWHERE, type Moment, moodIn, moodNamed, MOODS, taleOf } from "./tales";
import { sentencesOf } from "./sentencesOf";
import { IDEA_PLOTS } from "./plotFor";
import { premiseOf } from "./premise";
import { patternOf } from "./patternOf";
import { ideaOf, type Player, teller } from "./teller";

/** Scenes that wait for the person's words: the first of the story, and all others. */
const BEGINNING = "开端";
const OWN = "自定";

export interface Chapter {
  readonly genre: string;
  readonly overview: string;
  /** In the order of their parts. */
  readonly cast: readonly Player[];
  readonly title: string;
  readonly description: string;
}

/** Writes the scenes of one episode: what its description says, whoever wrote that. */
export function writeScenes({
  genre,
  overview,
  cast,
  title,
  description,
}: Chapter): Draft<Scene>[] {
  const tale = taleOf(genre);
  const idea = ideaOf(overview);
  const { scene } = teller(tale, idea, cast);
  const known = [
    ...tale.scenes,
    ...Object.values(IDEA_PLOTS).flatMap(({ scenes }) => scenes),
    ...MOODS.filter(({ name }) => name !== OWN && name !== BEGINNING).flatMap(
      ({ moments }) => moments,
    ),
  ];
  return momentsIn(description || `${title}。`, idea, known).map((moment, index) =>
    scene(moment, index + 1),
  );
}

/** The known scenes that a description tells of, and between them one for each other sentence. */
function momentsIn(description: string, idea: string, known: readonly Moment[]): Moment[] {
  const found = known
    .map((moment) => ({ moment, match: patternOf(moment.gist).exec(description) }))
    .flatMap(({ moment, match }) =>
      match ? { moment, start: match.index, end: match.index + match[0].length } : [],
    )
    .toSorted((one, other) => one.start - other.start);

  let read = 0;
  const moments = found.flatMap(({ moment, start, end }) => {
    const own = ownMoments(description.slice(read, start), idea);
    read = end;
    return [...own, moment];
  });
  return [...moments, ...ownMoments(description.slice(read), idea)];
}

/** What the person thought up happens in their words. */
export function ownMoments(text: string, idea = ""): Moment[] {
  return sentencesOf(text).map((own, index) => {
    const isBeginning = idea.includes(own.replace(/。$/, ""));
    const { moments } = isBeginning ? moodNamed(BEGINNING) : (moodIn(own) ?? moodNamed(OWN));
    const place = isBeginning ? own.length : index;
    return { ...moments[place % moments.length]!, place: premiseOf(own).place ?? ANYWHERE, own };
  });
}
