/*
 * Supplies ready-made moments for a mood, and turns an event in the user's words into a moment
 * with the lines quoted in it. Ready moments are offered only while the script's JSON doesn't
 * match the pattern of their gist, which keeps a story from repeating itself.
 */
import { patternOf } from "../story/patternOf";
import {
  type Line,
  type Moment,
  type Mood,
  moodIn,
  moodNamed,
  MOODS,
  OCCASIONS,
} from "../story/tales";
import { Told } from "../story/Told";
import { ownMoment } from "../story/writeScenes";
import type { AppScript } from "./AppScript";
import { ALIKE } from "./moodAlone";

/** Finds who says what in "林夏对唐豆说“谢谢”，唐豆说“不客气”。" */
const SAID = /(?<=^|，)([^，“”听见]+(?:说|问|喊|回答)[^，“”]{0,6})“([^”]+)”/g;

/**
 * Moments of the mood itself come first, then those of the occasion or mood that ALIKE pairs with
 * it.
 */
export function momentsFor(script: AppScript, mood: Mood): readonly Moment[] {
  const alike = [...MOODS, ...OCCASIONS].find(({ name }) => name === ALIKE[mood.name]);
  return [mood, alike].flatMap((each) => (each ? unused(script, each) : []));
}

function unused(script: AppScript, { moments }: Mood): readonly Moment[] {
  const text = JSON.stringify(script);
  return moments.filter(({ gist }) => !patternOf(gist).test(text));
}

export const fittingMoments = (script: AppScript): readonly Moment[] =>
  [moodIn(script.genre ?? ""), moodNamed("平静"), moodNamed("温暖")].flatMap((mood) =>
    mood ? unused(script, mood) : [],
  );

export function momentOf(event: string, script: AppScript): Moment {
  const moment = ownMoment(event, new Told([JSON.stringify(script)]));
  return { ...moment, lines: [...moment.lines, ...linesIn(event, script)] };
}

const linesIn = (event: string, { characters }: AppScript): Line[] =>
  [...event.matchAll(SAID)].flatMap(([, before = "", words = ""]) => {
    // The name must open the clause: "林夏对唐豆说" is spoken by 林夏. A quotation after anybody outside
    // the cast is dropped.
    const speaker = characters.find(({ name }) => name && before.startsWith(name))?.name;
    return speaker ? { speaker, emotion: "", action: "", words } : [];
  });
