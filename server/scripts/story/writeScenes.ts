import type { Draft, Scene } from "../Project";
import { type Moment, MOODS, moodNamed, taleOf } from "./tales";
import { ideaOf, patternOf, type Player, teller } from "./teller";

/** The scenes that wait for the person's words. */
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
  const { scene } = teller(tale, ideaOf(overview), cast);
  const known = [
    ...tale.scenes,
    ...MOODS.filter(({ name }) => name !== OWN).flatMap(({ moments }) => moments),
  ];
  return momentsIn(description || `${title}。`, known).map((moment, index) =>
    scene(moment, index + 1),
  );
}

/** The known scenes that a description tells of, and between them one for each other sentence. */
function momentsIn(description: string, known: readonly Moment[]): Moment[] {
  const found = known
    .map((moment) => ({ moment, match: patternOf(moment.gist).exec(description) }))
    .flatMap(({ moment, match }) =>
      match ? { moment, start: match.index, end: match.index + match[0].length } : [],
    )
    .toSorted((one, other) => one.start - other.start);

  let read = 0;
  const moments = found.flatMap(({ moment, start, end }) => {
    const own = ownMoments(description.slice(read, start));
    read = end;
    return [...own, moment];
  });
  return [...moments, ...ownMoments(description.slice(read))];
}

/** What the person thought up happens in their words. */
export function ownMoments(text: string): Moment[] {
  const { moments } = moodNamed(OWN);
  const sentences = text.match(/[^。！？!?\n]+[。！？!?]*/g) ?? [];
  return sentences
    .map((sentence) => sentence.trim())
    .filter((sentence) => /\p{L}/u.test(sentence))
    .map((sentence, index) => ({ ...moments[index % moments.length]!, own: sentence }));
}
