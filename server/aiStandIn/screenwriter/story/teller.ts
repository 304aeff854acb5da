/*
 * Fills the placeholders in a tale's texts with the cast's names and the idea's place, thing and
 * hero, and turns a `Moment` into a draft scene. `teller` builds one table of words, which `tell`
 * reads for each letter or braced key. The order of the cast decides who plays A, B, C, D and N,
 * so a scene is recast by sorting the players with `playersIn` before `teller` gets them.
 */
import { randomUUID } from "node:crypto";
import type { Dialogue, Draft, Scene } from "../../../scripts/Project";
import { plotFor } from "./plotFor";
import { premiseOf } from "./premise";
import { ANYWHERE, type Moment, type Tale } from "./tales";

const LETTERS = ["A", "B", "C", "D", "N"];
const FALLBACKS = ["主角", "搭档", "对手", "朋友", "来客"];
/**
 * Without the `u` flag, `\b` sees Chinese characters as non-word characters, so the "A" in "A说"
 * matches, but the one in "AB" doesn't.
 */
const PLACEHOLDERS = /\b[A-DN]\b|\{(.+?)\}/g;

export interface Player {
  readonly id?: string;
  readonly name?: string;
}

export interface Teller {
  readonly place: string;
  tell(text: string): string;
  scene(moment: Moment, number: number): Draft<Scene>;
}

/** Sorts the cast: people whom the text names come first. */
export function playersIn<Someone extends Player>(
  text: string,
  cast: readonly Someone[],
): Someone[] {
  // Players whom the text doesn't name get its length, which is beyond any index, and the stable
  // sort keeps their order.
  const placeOf = ({ name = "" }: Player) =>
    name && text.includes(name) ? text.indexOf(name) : text.length;
  return cast.toSorted((one, other) => placeOf(one) - placeOf(other));
}

/** The idea of a story, which is the first paragraph of its overview. */
export const ideaOf = (overview: string): string => overview.split("\n")[0]!.replace(/。$/, "");

export function teller(tale: Tale, idea: string, cast: readonly Player[]): Teller {
  const plot = plotFor(tale, idea);
  const { hero, place = plot.place, thing = plot.thing, city } = premiseOf(idea);
  const words: Record<string, string> = { 地点: place, 物件: thing };
  for (const [index, letter] of LETTERS.entries())
    words[letter] = cast[index]?.name || FALLBACKS[index]!;

  const tell = (text: string) =>
    text.replace(PLACEHOLDERS, (letter, name?: string) => words[name ?? letter] ?? "");
  // This must come after the names, since the plot's hero may itself contain placeholders.
  words["身份"] = hero ?? tell(plot.hero);
  const location = (where: string) => {
    const told = where === ANYWHERE ? place : tell(where);
    return city && !told.includes(city) ? `${city}·${told}` : told;
  };
  const dialogue = ({ speaker, emotion, action, words: said }: Moment["lines"][0]): Dialogue => ({
    id: randomUUID(),
    character_id: cast[LETTERS.indexOf(speaker)]?.id ?? "",
    character_name: tell(speaker),
    content: tell(said),
    emotion,
    action: tell(action),
  });

  return {
    place,
    tell,
    // The user's own text skips `tell`, which would replace a lone "A" in it.
    scene: (moment, number) => ({
      scene_number: number,
      location: location(moment.place),
      time_of_day: moment.time,
      description: moment.own ?? tell(moment.description),
      stage_direction: tell(moment.direction),
      dialogues: moment.lines.map(dialogue),
    }),
  };
}
