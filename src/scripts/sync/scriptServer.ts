/**
 * The two ways between a script and the server. Where the server counts revisions, a script is saved whole.
 * Everywhere else it goes record by record, and has links from then on.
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
import { askFor } from "./askFor";
import { markOf, readRecords, withId, withOwnIds } from "./readRecords";
import { RecordSave } from "./RecordSave";

type Owner = string | undefined;

/** What the server has now, for a phone that holds `script` and has `known` of the server so far. */
export async function fetchScript(
  script: ScriptModel,
  known: SavedScript,
  owner: Owner,
): Promise<SavedScript> {
  const links = new ScriptLinks(script.id, owner);
  const first = links.exist ? undefined : await getFullProject(script.id);
  if (first?.revision) return first;
  return alone(links, async () => {
    const there = first ?? (await askFor(links.projectId, getFullProject));
    return readRecords(there.script, script, known, links);
  });
}

/** For a phone that has nothing of it. */
export function fetchNewScript(id: string, owner: Owner): Promise<SavedScript> {
  const blank = unsavedScript(id);
  return fetchScript(blank.script, blank, owner);
}

/**
 * The episode that the server has `written` for the one `asked` for, as later looks will find it: under
 * the phone's number, and with the records that it has made of the scenes, which its answer needn't name.
 */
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

/** Answers and refuses as `saveScript` does. Record by record it may also end `Unfinished`. */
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

/**
 * Whether a 404 may mean that the script was deleted, and not that the server lacks this call. Fetching the
 * script tells which. A new script can't have been deleted.
 */
const mayBeDeleted = (failure: unknown, { revision }: SavedScript) =>
  revision > 0 && failure instanceof ApiError && failure.status === 404;

/** Two tabs would each create what the other is about to. */
const alone = <Result>(links: ScriptLinks, work: () => Promise<Result>): Promise<Result> =>
  inOneTab(`script ${links.scriptId}`, () => links.open().then(work));
