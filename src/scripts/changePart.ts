import type { ImmutableRecord } from "../api/scripts/ImmutableRecord";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { now } from "../kernel/clock";

/** A script, or any part of it that has an id. */
export type ScriptPart = ImmutableRecord & { readonly id: string };

export const withNewId = <Part extends ScriptPart>(part: Part): Part =>
  part.copyWith({ id: crypto.randomUUID() } as Partial<Part>);

const BRANCHES = ["characters", "episodes", "scenes", "dialogues"] as const;

type Branches = Partial<Record<(typeof BRANCHES)[number], readonly ScriptPart[]>>;

const partsIn = (part: ScriptPart): readonly ScriptPart[] =>
  BRANCHES.flatMap((branch) => (part as Branches)[branch] ?? []);

export const allParts = (whole: ScriptPart): ScriptPart[] => [
  whole,
  ...partsIn(whole).flatMap(allParts),
];

export function findPart(whole: ScriptPart, id: string): ScriptPart | undefined {
  if (whole.id === id) return whole;
  for (const part of partsIn(whole)) {
    const found = findPart(part, id);
    if (found) return found;
  }
  return undefined;
}

/** Copies only the part and what contains it. */
export function changePart<Whole extends ScriptPart>(
  whole: Whole,
  id: string,
  changes: object,
): Whole {
  const date = "updatedAt" in whole ? { updatedAt: new Date(now()) } : {};
  if (whole.id === id) return whole.copyWith({ ...changes, ...date } as Partial<Whole>);

  for (const branch of BRANCHES) {
    const parts = (whole as Branches)[branch] ?? [];
    for (const [index, part] of parts.entries()) {
      const changed = changePart(part, id, changes);
      if (changed !== part)
        return whole.copyWith({ [branch]: parts.with(index, changed), ...date } as Partial<Whole>);
    }
  }
  return whole;
}

export function removeParts(script: ScriptModel, ids: readonly string[]): ScriptModel {
  const isKept = ({ id }: ScriptPart) => !ids.includes(id);
  return script.copyWith({
    characters: script.characters.filter(isKept),
    episodes: script.episodes
      .filter(isKept)
      .map((episode) =>
        episode.scenes.every(isKept)
          ? episode
          : episode.copyWith({ scenes: episode.scenes.filter(isKept) }),
      ),
  });
}
