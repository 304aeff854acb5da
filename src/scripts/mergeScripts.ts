/*
 * Merges two versions of a script that grew from the same base. The cast is merged first, then all
 * three versions get its names for their speakers, and only then are they merged as plain data.
 * The result is read back into a model and numbered anew, unless it equals one of the two
 * versions.
 */
import type { CharacterModel } from "../api/scripts/CharacterModel";
import type { ImmutableRecord } from "../api/scripts/ImmutableRecord";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { RecordReader } from "../kernel/RecordReader";
import { renameSpeakers } from "./castNames";
import { isSame, keepWords, merge } from "./merge";

export function mergeScripts(
  base: ScriptModel,
  mine: ScriptModel,
  theirs: ScriptModel,
  settle = keepWords,
): ScriptModel {
  if (mine === base) return theirs;
  const casts = [base.characters, mine.characters, theirs.characters] as const;
  const cast = merge(...casts, settle) as CharacterModel[];
  // Scenes in which only a speaker has a new name don't count as edited.
  const named = (version: ScriptModel) => renameSpeakers(version, version, cast);
  // Each version is renamed by its own cast, since the same name can belong to different
  // characters in two versions.
  const [ours, others] = [named(mine), named(theirs)];
  const [own, newer] = [ours.toMap(), others.toMap()];
  const merged = merge(named(base).toMap(), own, newer, settle);
  // `merge` returns `own` itself if the other side changed nothing, so comparing the references is
  // enough there.
  return merged === own ? ours : isSame(merged, newer) ? others : readMerged(merged);
}

function readMerged(merged: unknown): ScriptModel {
  const script = ScriptModel.fromMap(new RecordReader(merged));
  return script.copyWith({
    episodes: inOrder(script.episodes, "episodeNumber").map((episode) =>
      episode.copyWith({ scenes: inOrder(episode.scenes, "sceneNumber") }),
    ),
    dialogHistory: script.dialogHistory.toSorted(
      (one, other) => one.timestamp.getTime() - other.timestamp.getTime(),
    ),
  });
}

/**
 * Numbers the parts 1, 2, 3 and so on. After a merge, two may have the same number, or a number may be
 * missing.
 */
export function inOrder<Name extends string, Part extends ImmutableRecord & Record<Name, number>>(
  parts: readonly Part[],
  name: Name,
): Part[] {
  // Parts with the same number keep their order in the list, as the sort is stable: 1, 2, 2, 4
  // becomes 1, 2, 3, 4. A part whose number is already right stays the same object.
  return parts
    .toSorted((one, other) => one[name] - other[name])
    .map((part, index) =>
      part[name] === index + 1
        ? part
        : part.copyWith({ [name]: index + 1 } as unknown as Partial<Part>),
    );
}
