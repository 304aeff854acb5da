/*
 * Lists the current user's scripts, latest change first, with an unsaved copy in place of the kept
 * entry of the same id.
 */
import type { Project } from "../api/scripts/projects";
import { session } from "../api/Session";
import { keptScripts } from "../saved/keptScripts";
import { scriptCopies } from "./scriptCopies";

export interface ListedScript extends Project {
  readonly isUnsaved?: boolean;
}

export function listScripts(): ListedScript[] {
  const known = new Map(keptScripts.items.map((project) => [project.id, project]));
  const unsaved = scriptCopies.unsaved(session.currentUser?.id).map((project) => {
    // The kept entry's status goes before the copy's own. A script without a kept entry keeps its
    // status and gets no `marketScriptId`.
    const { status = project.status, marketScriptId } = known.get(project.id) ?? {};
    return { ...project, status, marketScriptId, isUnsaved: true };
  });
  const ids = new Set(unsaved.map(({ id }) => id));
  return [...unsaved, ...keptScripts.items.filter(({ id }) => !ids.has(id))].toSorted(
    (one, other) => other.updatedAt.getTime() - one.updatedAt.getTime(),
  );
}
