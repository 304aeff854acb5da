/*
 * Gives out a person's scripts from a stored list and asks the server when that list is old, when
 * a refresh is forced, or when a single script isn't fresh. Fetches and changes take turns in a
 * queue per owner. The owner is read when a call comes in and handed down, so work that had to
 * wait still touches the list of the person who asked. A time stamp beside the list tells when it
 * was last fetched as a whole. If the server fails, the stored scripts stand in where there are
 * any.
 */
import { getFullProject, getProjects } from "../api/scripts/projects";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { session } from "../api/Session";
import { KeyedQueue } from "../kernel/KeyedQueue";
import type { RecordReader } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import { OwnedList } from "./OwnedList";

type Owner = string | undefined;

/**
 * 1,800,000 ms. It limits the age of the whole list, while a single script goes by its own
 * `isCacheExpired`.
 */
const FRESH_MS = 30 * 60_000;

const scripts = new OwnedList("cached_scripts", readScript, (script) => script.toMap());

/** Holds changes back while the server is asked, whose answer would not know of them. */
const queue = new KeyedQueue();

/** The person's scripts, as the server last gave them and the device changed them since. */
export const ScriptCacheService = {
  /** All scripts, the last changed first: from the device while they are fresh or can't be fetched. */
  getUserScripts({ forceRefresh = false } = {}): Promise<readonly ScriptModel[]> {
    return inTurn(async (owner) => {
      if (!forceRefresh && !isExpired(owner)) return scripts.read(owner);
      try {
        return await refresh(owner);
      } catch (failure) {
        const kept = scripts.read(owner);
        // An empty list may mean that nothing was ever fetched, so the caller gets the failure
        // instead of "no scripts".
        if (kept.length === 0) throw failure;
        return kept;
      }
    });
  },

  async getScriptByProjectId(id: string): Promise<ScriptModel> {
    // The first look is outside the queue, so a fresh script needn't wait for a running refresh.
    // The second is made in turn, as the work ahead may have stored the script meanwhile.
    const fresh = findFresh(id, session.currentUser?.id);
    return fresh ?? inTurn(async (owner) => findFresh(id, owner) ?? (await refreshOne(id, owner)));
  },

  updateScriptInCache(script: ScriptModel): Promise<void> {
    return inTurn((owner) => keep(script, owner));
  },

  removeCachedScript(id: string): Promise<void> {
    // Changes only the stored list. A later full fetch brings the script back if the server still
    // lists it.
    return inTurn((owner) =>
      scripts.change((cached) => cached.filter((script) => script.id !== id), owner),
    );
  },

  getCacheStatus() {
    const owner = session.currentUser?.id;
    const lastCacheTime = fetchedAt(owner);
    return {
      cachedCount: scripts.read(owner).length,
      lastCacheTime: lastCacheTime === undefined ? undefined : new Date(lastCacheTime),
      isExpired: isExpired(owner),
    };
  },
};

/**
 * Work that already has its turn must call helpers such as `keep` directly: a nested turn for the
 * same owner would wait for itself.
 */
function inTurn<T>(work: (owner: Owner) => Promise<T>): Promise<T> {
  const owner = session.currentUser?.id;
  return queue.run(owner ?? "", () => work(owner));
}

async function refresh(owner: Owner): Promise<ScriptModel[]> {
  const ids = await fetchProjectIds();
  // The answers keep the order of `ids`, so an index finds the id of a failed one.
  const answers = await Promise.allSettled(ids.map(getFullProject));
  // From here on the answers may be another account's.
  if (session.currentUser?.id !== owner) throw new Error("账号已切换，请重新加载");

  const failures = answers.filter((answer) => answer.status === "rejected");
  // With 3 of 3 failed this throws the first reason; with 2 of 3 it goes on. Without any projects
  // 0 equals 0, hence the first check: an empty list is a valid answer.
  if (failures.length > 0 && failures.length === ids.length) throw failures[0]!.reason;

  const cached = scripts.read(owner);
  // A failed script keeps its stored copy, or drops out if there is none. Stored scripts that the
  // server no longer lists go too, as the list is built from `ids`.
  const latest = answers
    .flatMap((answer, index) =>
      answer.status === "fulfilled"
        ? answer.value.updateCacheTime()
        : (cached.find(({ id }) => id === ids[index]) ?? []),
    )
    .toSorted((one, other) => other.updatedAt.getTime() - one.updatedAt.getTime());
  await scripts.replace(latest, owner);
  const isWhole = failures.length === 0;
  // Written after the list, so a stop in between can't mark old scripts as fresh. After a partial
  // fetch the stamp is undefined, which makes the next call ask again.
  await GStorage.localCache.put(stampKey(owner), isWhole ? Date.now() : undefined);
  return latest;
}

async function fetchProjectIds(): Promise<string[]> {
  const ids: string[] = [];
  // A page that fails ends the whole fetch; a shortened list of ids would delete the scripts on
  // the other pages.
  for (let page = 1, hasMore = true; hasMore; page++) {
    const answer = await getProjects(page);
    ids.push(...answer.items.map(({ id }) => id));
    hasMore = answer.hasMore;
  }
  return ids;
}

async function refreshOne(id: string, owner: Owner): Promise<ScriptModel> {
  try {
    const script = await getFullProject(id);
    await keep(script, owner);
    return script;
  } catch (failure) {
    // Here an expired copy will do, unlike in `findFresh`.
    const cached = find(id, owner);
    if (!cached) throw failure;
    return cached;
  }
}

function keep(script: ScriptModel, owner: Owner): Promise<void> {
  const stamped = script.updateCacheTime();
  // A known script is replaced where it stands and a new one goes first. Only a full fetch sorts
  // the list again.
  return scripts.change((cached) => {
    const isCached = cached.some(({ id }) => id === script.id);
    return isCached
      ? cached.map((each) => (each.id === script.id ? stamped : each))
      : [stamped, ...cached];
  }, owner);
}

function find(id: string, owner: Owner): ScriptModel | undefined {
  return scripts.read(owner).find((script) => script.id === id);
}

function findFresh(id: string, owner: Owner): ScriptModel | undefined {
  const script = find(id, owner);
  return script?.isCacheExpired ? undefined : script;
}

/** One script may be newer than the list: only a full fetch tells that the list is whole. */
function isExpired(owner: Owner): boolean {
  // Without a stamp the age is Infinity, so the list counts as expired. At exactly 30 minutes it
  // is still fresh.
  return Date.now() - (fetchedAt(owner) ?? -Infinity) > FRESH_MS;
}

function fetchedAt(owner: Owner): number | undefined {
  return GStorage.localCache.get<number>(stampKey(owner));
}

const stampKey = (owner: Owner) => ownedKey("cached_scripts_fetched_at", owner);

function readScript(record: RecordReader): ScriptModel {
  const script = ScriptModel.fromMap(record);
  if (!script.id) throw new Error("A script without an id can't be found again");
  return script;
}
