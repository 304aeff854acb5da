import { patternOf } from "./patternOf";
import { premiseOf } from "./premise";
import { moodIn, type Plot, readPlot, type Tale } from "./tales";

/** What can follow from people's own ideas: from a thing in them, or from what the hero is up to. */
export const IDEA_PLOTS = {
  thing: readPlot("ideas/物件.txt").plot,
  deed: readPlot("ideas/心愿.txt").plot,
};

/** Scenes of the genre's mood come after each second one, once people know each other. */
const FIRST_OF_MOOD = 3;

/** A person's idea gets a plot that leaves it as it is, with the looks, names and mood of the genre. */
export const plotFor = (tale: Tale, idea: string | undefined): Tale => plotsFor(tale, idea)[0]!;

/** All that can follow from an idea. What suits it best comes first. */
export function plotsFor(tale: Tale, idea = ""): Tale[] {
  const { thing, deed } = IDEA_PLOTS;
  const plots = premiseOf(idea).thing ? [thing, deed] : [deed, thing];
  const told = plots.map((plot) => withPlot(tale, plot));
  return !idea || patternOf(tale.opener).test(idea) ? [tale, ...told] : told;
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
