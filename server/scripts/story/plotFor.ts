import { patternOf } from "./patternOf";
import { peopleIn } from "./peopleIn";
import { premiseOf } from "./premise";
import { moodIn, type Plot, readPlot, type Tale } from "./tales";

/** What can follow from people's own ideas: from a thing in them, from two who belong together, or from what the hero is up to. */
export const IDEA_PLOTS = {
  thing: readPlot("ideas/物件.txt").plot,
  pair: readPlot("ideas/两人.txt").plot,
  deed: readPlot("ideas/心愿.txt").plot,
};

/** Scenes of the genre's mood come after each second one, once people know each other. */
const FIRST_OF_MOOD = 3;

/** An idea of which nothing is known but the subject. */
export const aboutSubject = (subject: string): string => `一个关于${subject}的故事`;
export const isSubject = (idea: string): boolean => /^一个关于[^，。]+的故事$/.test(idea);

/** A person's idea gets a plot that leaves it as it is, with the looks, names and mood of the genre. */
export const plotFor = (tale: Tale, idea?: string, names?: readonly string[]): Tale =>
  plotsFor(tale, idea, names)[0]!;

/** All that can follow from an idea. What suits it best comes first. `names` are those of the cast. */
export function plotsFor(tale: Tale, idea = "", names: readonly string[] = []): Tale[] {
  const mentioned = names.filter((name) => idea.includes(name));
  const { thing, pair, deed } = IDEA_PLOTS;
  const isOfTwo = peopleIn(idea, mentioned).length > 1;
  const told = [
    ...(premiseOf(idea).thing ? [thing] : []),
    ...(isOfTwo ? [pair, deed] : [deed, pair]),
  ].map((plot) => withPlot(tale, plot));
  return !idea || (isSubject(idea) && !isOfTwo) || patternOf(tale.opener).test(idea)
    ? [tale, ...told]
    : told;
}

function withPlot(tale: Tale, { titles, logline, cast, scenes }: Plot): Tale {
  const moods = moodIn(tale.genre)?.moments ?? [];
  return {
    ...tale,
    titles,
    logline,
    hero: "A",
    place: "城里",
    cast: cast.map((part, index) => ({ ...part, names: tale.cast[index]!.names })),
    scenes: scenes.flatMap((scene, index) => [
      scene,
      ...moods.filter((_, place) => index === FIRST_OF_MOOD + 2 * place),
    ]),
  };
}
