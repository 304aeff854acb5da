import type { DialogueModel } from "../api/scripts/DialogueModel";
import type { SceneModel } from "../api/scripts/SceneModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { allParts, type ScriptPart } from "./changePart";

/** Among the settings, so that the person's other devices know it too. */
const SETTING = "byHand";

/** The end of an id tells parts apart, and there may be thousands. */
const MARK_LENGTH = 10;
const MOST_MARKS = 2000;

const markOf = (id: string) => id.slice(-MARK_LENGTH);

function marksOf({ settings }: ScriptModel): readonly string[] {
  const marks = settings?.[SETTING];
  return Array.isArray(marks) ? marks : [];
}

/** Remembers that the person has written in these parts: an answer replaces none of it unasked. */
export function withHandwriting(script: ScriptModel, ids: readonly string[]): ScriptModel {
  const known = marksOf(script);
  const marks = [...new Set([...known, ...ids.map(markOf)])];
  if (marks.length === known.length) return script;
  return script.copyWith({
    settings: { ...script.settings, [SETTING]: marks.slice(-MOST_MARKS) },
  });
}

export function partsByHand(script: ScriptModel): ScriptPart[] {
  const marks = new Set(marksOf(script));
  return marks.size > 0 ? allParts(script).filter(({ id }) => marks.has(markOf(id))) : [];
}

type Sentences = Pick<SceneModel, "description" | "stageDirection"> &
  Pick<DialogueModel, "content">;

/** The sentences of a part itself, without those of the parts in it. */
export function wordsOf(part: ScriptPart): string {
  const { description, stageDirection, content } = part as ScriptPart & Partial<Sentences>;
  return [description, stageDirection, content].join("");
}
