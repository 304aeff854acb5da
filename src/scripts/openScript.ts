/*
 * Opens scripts so that all pages and tasks of one user share a single `ScriptWork` for each
 * script. An opening takes the running work, else the copy on the phone, else the server's, or
 * begins a blank script if no id is given. `leave` counts the holders down and closes the work
 * after the last one, once its changes are saved.
 */
import { when } from "mobx";
import { unsavedScript } from "../api/scripts/projects";
import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { now } from "../kernel/clock";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { type ScriptCopy, scriptCopies } from "./scriptCopies";
import { ScriptWork } from "./ScriptWork";
import { fetchNewScript } from "./sync/scriptServer";

interface Opened {
  readonly work: ScriptWork;
  holders: number;
}

const opened = new Map<string, Opened>();
const openings = new KeyedQueue();

export function openScript(id?: string): Promise<ScriptWork> {
  const owner = session.currentUser?.id;
  const scriptId = id ?? crypto.randomUUID();
  // The owner is part of the key, so another user's work on the same script is never shared.
  const key = `${scriptId} ${owner}`;

  return openings.run(key, async () => {
    const found = opened.get(key);
    if (found) {
      found.holders++;
      return found.work;
    }
    const kept = id ? await scriptCopies.read(id, owner) : undefined;
    const copy = kept ?? (id ? await fetchCopy(id, owner) : begin(scriptId));
    const work = new ScriptWork(copy, owner, (ended) => leave(key, ended));
    opened.set(key, { work, holders: 1 });
    // A copy from the phone may be older than the server's script; one that was just fetched needs
    // no catching up.
    if (kept) await work.catchUp();
    return work;
  });
}

export function saveWaitingScripts(): void {
  for (const { id } of scriptCopies.unsaved(session.currentUser?.id))
    bestEffort(openScript(id).then(saveAndEnd));
}

/**
 * Called when a page or a task no longer needs a script. The last one closes it, but unsaved changes are
 * saved first.
 */
function leave(key: string, kept: Promise<void>): void {
  const open = opened.get(key);
  // The count stays at 1 during the saving, so whoever opens the script meanwhile gets this same
  // work.
  if (open?.holders === 1 && open.work.state !== "saved") return void saveAndEnd(open.work);
  if (!open || --open.holders > 0) return;
  opened.delete(key);
  // The next opening waits until the phone's copy is up to date.
  void openings.run(key, () => kept);
}

async function saveAndEnd(work: ScriptWork): Promise<void> {
  await work.sync();
  // Waits without a time limit, so the work stays open until its changes are saved.
  await when(() => work.state === "saved");
  work.end();
}

async function fetchCopy(id: string, owner: string | undefined): Promise<ScriptCopy> {
  const known = await fetchNewScript(id, owner);
  return { script: known.script, known };
}

function begin(id: string): ScriptCopy {
  const today = new Date(now());
  const blank = unsavedScript(id);
  const script = blank.script.copyWith({ createdAt: today, updatedAt: today });
  return { script, known: { ...blank, script } };
}
