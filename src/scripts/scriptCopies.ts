import { type Project, readProject, type SavedScript, summaryOf } from "../api/scripts/projects";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { RecordReader } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import { type LastChange, mapSteps, type Step } from "./LastChange";
import { type Rewording, withTheirs } from "./rewordings";
import {
  nameOf,
  namesIn,
  type StoredScript,
  storedScriptOf,
  storedScriptReader,
  partsOf,
  writePart,
} from "./storedParts";

/** A save to which the server has given no clear answer yet. */
export interface Sending {
  readonly script: ScriptModel;
  /** Stays the same when the save is repeated. */
  readonly key: string;
}

export interface ScriptCopy {
  readonly script: ScriptModel;
  readonly known: SavedScript;
  readonly sending?: Sending | undefined;
  readonly rewordings?: readonly Rewording[] | undefined;
  readonly lastChange?: LastChange | undefined;
  /** Changes with each write, so that a tab can tell its own copy from another tab's. */
  readonly stamp?: string | undefined;
}

type KeptStep = Step<StoredScript>;
type KeptChange = Omit<LastChange, "steps"> & { readonly steps: readonly KeptStep[] };

interface Kept {
  readonly script: StoredScript;
  /** Left out if it is the same as `script`. */
  readonly known?: StoredScript | undefined;
  readonly revision: number;
  readonly sending?: { readonly script: StoredScript; readonly key: string } | undefined;
  readonly rewordings?: readonly Rewording[] | undefined;
  readonly lastChange?: KeptChange | undefined;
  readonly stamp: string;
}

type Owner = string | undefined;

const { projects } = GStorage;

const keyOf = (id: string, owner: Owner) => ownedKey(`copy_${id}`, owner);
const partKey = (key: string, name: string) => `${key} ${name}`;

const UNSAVED = "unsaved_";
const markOf = (id: string, owner: Owner) => UNSAVED + ownedKey(`script_${id}`, owner);

export const scriptCopies = {
  read: (id: string, owner: Owner): Promise<ScriptCopy | undefined> => readKept(keyOf(id, owner)),

  /** Merges the copy with another tab's changes, stores it and returns it. */
  async keep(copy: ScriptCopy, seen: ScriptCopy, owner: Owner): Promise<ScriptCopy> {
    const { id } = copy.script;
    const stamp = projects.get<Kept>(keyOf(id, owner))?.stamp;
    const theirs = stamp && stamp !== seen.stamp && (await readKept(keyOf(id, owner)));
    if (theirs) return this.keep(join(seen.script, copy, theirs), theirs, owner);
    const mine = { ...copy, stamp: crypto.randomUUID() };
    return (await write(mine, owner)) ? mine : this.keep(copy, seen, owner);
  },

  async delete(id: string, owner: Owner): Promise<void> {
    const key = keyOf(id, owner);
    const parts = projects.keys().filter((each) => each.startsWith(partKey(key, "")));
    await projects.deleteAll([key, ...parts, markOf(id, owner)]);
  },

  unsaved(owner: Owner): Project[] {
    const marks = projects.keys().filter((key) => key.startsWith(UNSAVED));
    return marks.flatMap((mark) => {
      const record = new RecordReader(projects.get(mark));
      return mark === markOf(record.text("id"), owner) ? readProject(record) : [];
    });
  },
};

/** Returns false if another tab has written first. */
function write(copy: ScriptCopy, owner: Owner): Promise<boolean> {
  const { script, known } = copy;
  const key = keyOf(script.id, owner);
  const kept = projects.get<Kept>(key);
  const there = kept ? partKeysIn(key, kept).filter((part) => projects.has(part)) : [];
  const changes = new Map<string, unknown>(there.map((part) => [part, undefined]));
  for (const part of new Set(scriptsIn(copy).flatMap(partsOf))) {
    const name = partKey(key, nameOf(part));
    if (!changes.delete(name)) changes.set(name, writePart(part));
  }
  changes.set(key, writeCopy(copy));
  changes.set(markOf(script.id, owner), known.script === script ? undefined : summaryOf(script));
  return projects.putAllUnlessNewer(key, changes);
}

const scriptsIn = ({ script, known, sending, lastChange }: ScriptCopy): ScriptModel[] => [
  script,
  known.script,
  ...(sending ? [sending.script] : []),
  ...versionsIn(lastChange?.steps),
];

/** Earlier builds stored a single step, in the change itself. */
const stepsIn = (change?: KeptChange): readonly KeptStep[] =>
  change ? (change.steps ?? [change as unknown as KeptStep]) : [];

const versionsIn = <Version>(steps: readonly Step<Version>[] = []): Version[] =>
  steps.flatMap(({ before, after }) => [before, after]);

const writeCopy = ({ script, known, sending, lastChange, ...notes }: ScriptCopy): Kept => ({
  script: storedScriptOf(script),
  known: known.script === script ? undefined : storedScriptOf(known.script),
  revision: known.revision,
  sending: sending && { script: storedScriptOf(sending.script), key: sending.key },
  lastChange: lastChange && {
    ...lastChange,
    steps: mapSteps(lastChange.steps, storedScriptOf),
  },
  rewordings: notes.rewordings,
  stamp: notes.stamp ?? "",
});

async function readKept(key: string): Promise<ScriptCopy | undefined> {
  const kept = projects.get<Kept>(key);
  if (!kept) return undefined;
  const isMissing = (part: string) => !projects.has(part);
  const missing = partKeysIn(key, kept).filter(isMissing);
  if (missing.length === 0) return readCopy(key, kept);
  // If another tab has stored this copy, this tab must first read the parts.
  await projects.refresh([key, ...missing]);
  const isDamaged = projects.get<Kept>(key)?.stamp === kept.stamp && missing.some(isMissing);
  return isDamaged ? undefined : readKept(key);
}

function readCopy(key: string, kept: Kept): ScriptCopy {
  const { script, known, revision, sending, lastChange, ...notes } = kept;
  const read = storedScriptReader((name) => projects.get(partKey(key, name)));
  const mine = read(script);
  return {
    ...notes,
    script: mine,
    known: { script: known ? read(known) : mine, revision },
    sending: sending && { script: read(sending.script), key: sending.key },
    lastChange: lastChange && {
      ...lastChange,
      steps: mapSteps(stepsIn(lastChange), read),
    },
  };
}

const partKeysIn = (key: string, { script, known, sending, lastChange }: Kept): string[] =>
  [script, known, sending?.script, ...versionsIn(stepsIn(lastChange))]
    .flatMap((stored) => (stored ? namesIn(stored) : []))
    .map((name) => partKey(key, name));

function join<Mine extends ScriptCopy>(base: ScriptModel, mine: Mine, theirs: ScriptCopy): Mine {
  const isNewer = !mine.sending && theirs.known.revision > mine.known.revision;
  const script = withTheirs(base, mine.script, theirs.script, mine.rewordings);
  const placeOf = ({ lastChange }: ScriptCopy) =>
    script.dialogHistory.findIndex(({ id }) => id === lastChange?.messageId);
  return {
    ...mine,
    script,
    lastChange: (placeOf(mine) < placeOf(theirs) ? theirs : mine).lastChange,
    rewordings: mine.rewordings?.length ? mine.rewordings : theirs.rewordings,
    known: isNewer ? theirs.known : mine.known,
  };
}
