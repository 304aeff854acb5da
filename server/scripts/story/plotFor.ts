import { patternOf } from "./patternOf";
import { premiseOf } from "./premise";
import { moodIn, readPlot, type Tale, TALES } from "./tales";

/** What can follow from people's own ideas: from a thing in them, or from what the hero is up to. */
export const IDEA_PLOTS = {
  thing: readPlot("ideas/物件.txt").plot,
  deed: readPlot("ideas/心愿.txt").plot,
};

/** Scenes of the genre's mood come after each second one, once people know each other. */
const FIRST_OF_MOOD = 3;

/** A person's idea gets a plot that leaves it as it is, with the looks, names and mood of the genre. */
export function plotFor(tale: Tale, idea: string | undefined): Tale {
  if (!idea || isOpener(idea)) return tale;
  const { titles, logline, cast, scenes } = IDEA_PLOTS[premiseOf(idea).thing ? "thing" : "deed"];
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

/** Whether an idea came with a genre, and not from a person. */
export const isOpener = (idea: string): boolean =>
  TALES.some(({ opener }) => patternOf(opener).test(idea));
