/**
 * Some servers save a script with one call. On others it is saved record by record, and `ScriptLinks` are
 * stored on the phone.
 */

import { ApiError, isUnknownCall } from "../../api/ApiError";
import type { EpisodeModel } from "../../api/scripts/EpisodeModel";
import {
  getFullProject,
  type SavedScript,
  unsavedScript,
  withoutHidden,
} from "../../api/scripts/projects";
import { saveScript } from "../../api/scripts/saveScript";
import { ScriptLinks } from "../../api/scripts/ScriptLinks";
import type { ScriptModel } from "../../api/scripts/ScriptModel";
import { session } from "../../api/Session";
import { inOneTab } from "../../platform/inOneTab";
import { findPart } from "../changePart";
import { fetchOr404 } from "./fetchOr404";
import { markOf, readRecords, withId, withOwnIds } from "./readRecords";
import { RecordSave } from "./RecordSave";

type Owner = string | undefined;

export async function fetchScript(
  script: ScriptModel,
  known: SavedScript,
  owner: Owner,
): Promise<SavedScript> {
  const links = new ScriptLinks(script.id, owner);
  const first = links.exist ? undefined : await getFullProject(script.id);
  if (first?.revision) return first;
  return alone(links, async () => {
    const there = first ?? (await fetchOr404(links.projectId, getFullProject));
    return readRecords(there.script, script, known, links);
  });
}

/** Loads a script of which the phone has no copy. */
export function fetchNewScript(id: string, owner: Owner): Promise<SavedScript> {
  const blank = unsavedScript(id);
  return fetchScript(blank.script, blank, owner);
}

/** Where the server has stored a `written` scene, takes its record instead. */
export async function asRecorded(
  written: EpisodeModel,
  asked: EpisodeModel,
  sent: ScriptModel,
): Promise<EpisodeModel> {
  const links = new ScriptLinks(sent.id, session.currentUser?.id);
  const { script } = await getFullProject(links.projectId);
  const record = withId(withOwnIds(withoutHidden(script, links), links).episodes, asked.id);
  const created = record?.scenes.filter(({ id }) => !findPart(sent, id));
  const { episodeNumber } = record?.episodeNumber === written.episodeNumber ? asked : written;
  const scenes = written.scenes.map(
    (scene) => created?.findLast((each) => markOf(each) === markOf(scene)) ?? scene,
  );
  return written.copyWith({ episodeNumber, scenes });
}

/** Saves like `saveScript`. If the server stores single records, this may also throw `Unfinished`. */
export async function sendScript(
  script: ScriptModel,
  known: SavedScript,
  key: string,
  owner: Owner,
): ReturnType<typeof saveScript> {
  const links = new ScriptLinks(script.id, owner);
  if (!links.exist) {
    try {
      return await saveScript(script, known, key);
    } catch (failure) {
      if (!isUnknownCall(failure) || mayBeDeleted(failure, known)) throw failure;
    }
  }
  return alone(links, () => new RecordSave(script, known, links, key).run());
}

const mayBeDeleted = (failure: unknown, { revision }: SavedScript) =>
  revision > 0 && failure instanceof ApiError && failure.status === 404;

/** Two tabs could otherwise each create the same records. */
const alone = <Result>(links: ScriptLinks, work: () => Promise<Result>): Promise<Result> =>
  inOneTab(`script ${links.scriptId}`, () => links.open().then(work));
