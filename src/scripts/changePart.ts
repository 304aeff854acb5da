/*
 * Searches and edits a script as a tree of parts, walking down through the lists named in
 * BRANCHES. Parts are treated as immutable: an edit copies the part and its ancestors with
 * copyWith and shares the rest. An edit that finds nothing returns the very object it was given,
 * and the recursion relies on that identity to tell whether something below has changed.
 */
import type { ImmutableRecord } from "../api/scripts/ImmutableRecord";
import { now } from "../kernel/clock";

/** A script, or any part of it that has an id. */
export type ScriptPart = ImmutableRecord & { readonly id: string };

/**
 * Parts inside this one keep their ids, so a caller that wants those new as well has to copy them
 * level by level.
 */
export const withNewId = <Part extends ScriptPart>(part: Part): Part =>
  part.copyWith({ id: crypto.randomUUID() } as Partial<Part>);

/**
 * The order is also the search order. Lists not named here, such as a scene's shots, are passed
 * over.
 */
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
  // Spread after the changes, so the current time wins over an updatedAt among them.
  const date = "updatedAt" in whole ? { updatedAt: new Date(now()) } : {};
  if (whole.id === id) return whole.copyWith({ ...changes, ...date } as Partial<Whole>);

  for (const branch of BRANCHES) {
    const parts = (whole as Branches)[branch] ?? [];
    for (const [index, part] of parts.entries()) {
      const changed = changePart(part, id, changes);
      // A different object means that the id was found below, so the search ends here.
      if (changed !== part)
        return whole.copyWith({ [branch]: parts.with(index, changed), ...date } as Partial<Whole>);
    }
  }
  return whole;
}

export function removeParts<Whole extends ScriptPart>(
  whole: Whole,
  ids: ReadonlySet<string>,
): Whole {
  const changes = BRANCHES.flatMap((branch) => {
    const parts = (whole as Branches)[branch] ?? [];
    // Only children are tested against the ids, so the outermost part stays even if its own id is
    // among them.
    const left = parts.filter(({ id }) => !ids.has(id)).map((part) => removeParts(part, ids));
    // Equal lengths mean that nothing was filtered out, so positions still match and identity
    // shows changes deeper down.
    const isSame = left.length === parts.length && left.every((part, at) => part === parts[at]);
    return isSame ? [] : [[branch, left]];
  });
  return changes.length > 0 ? whole.copyWith(Object.fromEntries(changes) as Partial<Whole>) : whole;
}

export const idsIn = (whole: ScriptPart): Set<string> =>
  new Set(allParts(whole).map(({ id }) => id));

/**
 * Returns the ids of the parts in `from` that aren't `wanted`. In a branch where none is wanted, such as the
 * episodes of a new outline, all other parts that `whole` has there count too.
 */
export function addedToBranches(
  whole: ScriptPart,
  from: ScriptPart,
  wanted: ReadonlySet<string>,
): Set<string> {
  const owners = new Map(allParts(from).map((owner) => [owner.id, owner as Branches]));
  const ids = allParts(whole).flatMap((owner) =>
    BRANCHES.flatMap((branch) => {
      const parts = owners.get(owner.id)?.[branch] ?? [];
      // If `from` has episode e2, `whole` has e1 and e2 and neither is wanted, both are returned;
      // if e2 is wanted, e1 is not.
      if (parts.length === 0 || parts.some(({ id }) => wanted.has(id))) return [];
      return ((owner as Branches)[branch] ?? []).map(({ id }) => id);
    }),
  );
  return new Set([...idsIn(from), ...ids].filter((id) => !wanted.has(id)));
}
