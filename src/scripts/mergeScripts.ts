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
  const [own, newer] = [mine.toMap(), theirs.toMap()];
  const merged = merge(base.toMap(), own, newer, settle);
  const joined = merged === own ? mine : isSame(merged, newer) ? theirs : readMerged(merged);
  return renameSpeakers(joined, base, mine, theirs);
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
  return parts
    .toSorted((one, other) => one[name] - other[name])
    .map((part, index) =>
      part[name] === index + 1
        ? part
        : part.copyWith({ [name]: index + 1 } as unknown as Partial<Part>),
    );
}
