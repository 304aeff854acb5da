import { SceneModel } from "../api/scripts/SceneModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import type { ShotModel } from "../api/scripts/ShotModel";
import { allParts } from "./changePart";

/** Among the settings, so that the person's other devices know it too. */
const SETTING = "byHand";

/** Texts that somebody would miss, each with its sign in a mark. */
const SIGNS: Readonly<Record<string, string>> = {
  title: "t",
  description: "d",
  stageDirection: "s",
  content: "c",
  imagePrompt: "p",
};

/** The end of an id tells parts apart, and there may be thousands. */
const MARK_LENGTH = 10;
const MOST_MARKS = 2000;

const markOf = (id: string, sign: string) => id.slice(-MARK_LENGTH) + sign;

function marksOf({ settings }: ScriptModel): readonly string[] {
  const marks = settings?.[SETTING];
  return Array.isArray(marks) ? marks : [];
}

const withMarks = (script: ScriptModel, marks: readonly string[]): ScriptModel =>
  script.copyWith({ settings: { ...script.settings, [SETTING]: marks.slice(-MOST_MARKS) } });

export const isByHand = (script: ScriptModel, id: string, field: string): boolean =>
  marksOf(script).includes(markOf(id, SIGNS[field] ?? ""));

/** Remembers that the person has written this text: an answer replaces it only once they agree. */
export function markByHand(script: ScriptModel, id: string, field: string): ScriptModel {
  const sign = SIGNS[field];
  if (!sign || isByHand(script, id, field)) return script;
  return withMarks(script, [...marksOf(script), markOf(id, sign)]);
}

/** For a text that has been taken back, or has given way to another. */
export function forgetByHand(script: ScriptModel, id: string, field: string): ScriptModel {
  if (!isByHand(script, id, field)) return script;
  const mark = markOf(id, SIGNS[field]!);
  return withMarks(
    script,
    marksOf(script).filter((each) => each !== mark),
  );
}

export interface TextByHand {
  readonly id: string;
  readonly field: string;
  readonly text: string;
}

export function textsByHand(script: ScriptModel): TextByHand[] {
  const marks = new Set(marksOf(script));
  if (marks.size === 0) return [];
  const parts = allParts(script);
  const shots = parts.flatMap((part) =>
    part instanceof SceneModel
      ? part.shots.map((shot) => ({ ...shot, id: shotId(part, shot) }))
      : [],
  );
  return [...parts, ...shots].flatMap((part) =>
    Object.entries(SIGNS).flatMap(([field, sign]) => {
      const text: unknown = part[field as keyof typeof part];
      const isMarked = marks.has(markOf(part.id, sign));
      return isMarked && typeof text === "string" ? { id: part.id, field, text } : [];
    }),
  );
}

/** Makes an id for a shot, with its description: after a new plan, another shot has the same number. */
export const shotId = ({ id }: SceneModel, { description, shotNumber }: ShotModel): string =>
  `${description.slice(0, 4)} ${id.slice(-3)}${shotNumber}`;
