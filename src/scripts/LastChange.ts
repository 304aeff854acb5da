import type { ScriptModel } from "../api/scripts/ScriptModel";
import { renameCharacter } from "./castNames";
import { addedToBranches, idsIn, removeParts } from "./changePart";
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
  /** The person's message that the assistant answered. */
  readonly askedId: string;
  /** Several if the person edited the script between two answers. */
  readonly steps: readonly Step[];
  readonly isTakenBack: boolean;
}

/**
 * Undoes the steps in a script. `again` is the result with the steps made again: it lacks the person's edits
 * that undoing removes.
 */
export function undone(steps: readonly Step[], script: ScriptModel) {
  const result = steps.reduceRight((now, { before, after }) => {
    const added = addedToBranches(now, after, idsIn(before));
    return follow(removeParts(now, added), after, before);
  }, script);
  const again = steps.reduce((now, { before, after }) => follow(now, before, after), result);
  return { result, again };
}

/** Changes a script as `from` was changed into `to`. Where the script itself was edited since, `to` wins. */
function follow(script: ScriptModel, from: ScriptModel, to: ScriptModel): ScriptModel {
  const [present, kept] = [idsIn(script), idsIn(to)];
  const gone = new Set([...idsIn(from)].filter((id) => !present.has(id) || !kept.has(id)));
  // Renames first, so that the merge gives lines back to somebody else who had the same name.
  const renamed = to.characters.filter(({ id, name }) =>
    from.characters.some((each) => each.id === id && each.name !== name),
  );
  const [base, mine, theirs] = [from, script, to].map((each) =>
    renamed.reduce(
      (rest, { id, name }) => renameCharacter(rest, id, name),
      removeParts(each, gone),
    ),
  );
  return mergeScripts(base!, mine!, theirs!, (_, wanted) => wanted);
}
