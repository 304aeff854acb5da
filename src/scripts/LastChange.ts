import type { SceneModel } from "../api/scripts/SceneModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import {
  addedToBranches,
  allParts,
  changePart,
  idsIn,
  removeParts,
  type ScriptPart,
} from "./changePart";
import { mergeScripts } from "./mergeScripts";

export interface Step<Version = ScriptModel> {
  readonly before: Version;
  readonly after: Version;
}

export const mapSteps = <From, To>(
  steps: readonly Step<From>[],
  map: (version: From) => To,
): Step<To>[] => steps.map(({ before, after }) => ({ before: map(before), after: map(after) }));

/** All that the assistant wrote for one message, or the undoing of that. */
export interface LastChange {
  /** The chat message below which undoing or redoing is offered. */
  readonly messageId: string;
  /** The person's message that the assistant answered. Empty after an undoing. */
  readonly askedId: string;
  /**
   * Several if the person edited the script between two answers. After an undoing there are two: the first
   * removed the person's edits, the second the change itself.
   */
  readonly steps: readonly Step[];
  readonly isTakenBack: boolean;
}

/**
 * Undoes the steps in a script. `again` is the result with the steps made again: it lacks the person's edits
 * that undoing removes.
 */
export function undone(former: readonly Step[], script: ScriptModel) {
  const steps = withPresentIds(former, script);
  const result = steps.reduceRight((now, { before, after }) => {
    const added = addedToBranches(now, after, idsIn(before));
    const [present, left] = [idsIn(now), idsIn(after)];
    // Replaced scenes that stayed, since another device had written into them, get their numbers back.
    const stayed = allParts(before).filter(({ id }) => present.has(id) && !left.has(id));
    const placed = stayed.reduce<ScriptModel>(
      (whole, part) => changePart(whole, part.id, numberOf(part)),
      now,
    );
    return follow(removeParts(placed, added), after, before);
  }, script);
  const again = steps.reduce((now, { before, after }) => follow(now, before, after), result);
  return { result, again };
}

/**
 * Some servers store a replaced scene under a new id if another device still writes into it. It is recognised
 * by a line that stayed the same.
 */
function withPresentIds(steps: readonly Step[], script: ScriptModel): readonly Step[] {
  const known = new Set(steps.flatMap(({ before, after }) => [...idsIn(before), ...idsIn(after)]));
  const added = scenesOf(script).filter(({ id }) => !known.has(id));
  const owners = new Map(added.flatMap((scene) => marksOf(scene).map((mark) => [mark, scene.id])));
  const present = idsIn(script);
  return mapSteps(steps, (version) =>
    scenesOf(version).reduce((whole, scene) => {
      const mark = marksOf(scene).find((each) => owners.has(each));
      if (!mark || present.has(scene.id)) return whole;
      return changePart(whole, scene.id, { id: owners.get(mark) });
    }, version),
  );
}

const scenesOf = ({ episodes }: ScriptModel) => episodes.flatMap(({ scenes }) => scenes);

/** With the words, since some servers make a line's id from its place in the scene. */
const marksOf = ({ dialogues }: SceneModel): string[] =>
  dialogues.flatMap(({ id, content }) => (id ? `${id} ${content}` : []));

const numberOf = (part: ScriptPart): object =>
  Object.fromEntries(Object.entries(part).filter(([field]) => field.endsWith("Number")));

/**
 * Changes a script as `from` was changed into `to`. Parts that were added or removed since stay so. Where
 * others were edited since, `to` wins.
 */
function follow(script: ScriptModel, from: ScriptModel, to: ScriptModel): ScriptModel {
  const [present, known] = [idsIn(script), idsIn(from)];
  const unshared = new Set(
    [...present, ...known].filter((id) => !present.has(id) || !known.has(id)),
  );
  const [base, theirs] = [removeParts(from, unshared), removeParts(to, unshared)];
  return mergeScripts(base, script, theirs, (_, wanted) => wanted);
}
