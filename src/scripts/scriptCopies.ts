import { type Project, readProject, type SavedScript, summaryOf } from "../api/scripts/projects";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { RecordReader } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import type { LastChange } from "./LastChange";
import { type Rewording, withTheirs } from "./rewordings";
import {
  nameOf,
  namesIn,
  type Outline,
  outlineOf,
  outlineReader,
  partsOf,
  writePart,
} from "./scriptOutline";

/** A save whose answer hasn't come yet. */
export interface Sending {
  readonly script: ScriptModel;
  /** By it the server knows the same save when it comes again. */
  readonly key: string;
}

/** What the phone keeps of an opened script. */
export interface ScriptCopy {
  readonly script: ScriptModel;
  /** The server's, as last seen. */
  readonly known: SavedScript;
  readonly sending?: Sending | undefined;
  /** What the assistant has changed since `known`. */
  readonly rewordings?: readonly Rewording[] | undefined;
  readonly lastChange?: LastChange | undefined;
  /** Another one each time that it is kept, so that a tab can tell its own from another's. */
  readonly stamp?: string | undefined;
}

type KeptChange = Omit<LastChange, "before" | "after"> & Record<"before" | "after", Outline>;

/** What lies under a copy's own key; the parts of its scripts lie beside it. */
interface Kept {
  readonly script: Outline;
  /** Left out when the server has the same. */
  readonly known?: Outline | undefined;
  readonly revision: number;
  readonly sending?: { readonly script: Outline; readonly key: string } | undefined;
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

  /**
   * Gives what is kept now. That is more than `copy` when another tab has kept changes since this one
   * had `seen` the script.
   */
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

  /** What waits on this phone to be saved. */
  unsaved(owner: Owner): Project[] {
    const marks = projects.keys().filter((key) => key.startsWith(UNSAVED));
    return marks.flatMap((mark) => {
      const record = new RecordReader(projects.get(mark));
      return mark === markOf(record.text("id"), owner) ? readProject(record) : [];
    });
  },
};

/** Gives false when another tab was quicker. */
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

const scriptsIn = ({ script, known, sending, lastChange }: ScriptCopy): ScriptModel[] =>
  [script, known.script, sending?.script, lastChange?.before, lastChange?.after].filter(
    (each) => each !== undefined,
  );

const writeCopy = ({ script, known, sending, lastChange, ...notes }: ScriptCopy): Kept => ({
  script: outlineOf(script),
  known: known.script === script ? undefined : outlineOf(known.script),
  revision: known.revision,
  sending: sending && { script: outlineOf(sending.script), key: sending.key },
  lastChange: lastChange && {
    ...lastChange,
    before: outlineOf(lastChange.before),
    after: outlineOf(lastChange.after),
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
  // Another tab may have kept this copy, and this one knows only its outline so far. Reads the parts.
  await projects.refresh([key, ...missing]);
  const isDamaged = projects.get<Kept>(key)?.stamp === kept.stamp && missing.some(isMissing);
  return isDamaged ? undefined : readKept(key);
}

function readCopy(key: string, kept: Kept): ScriptCopy {
  const { script, known, revision, sending, lastChange, ...notes } = kept;
  const read = outlineReader((name) => projects.get(partKey(key, name)));
  const mine = read(script);
  return {
    ...notes,
    script: mine,
    known: { script: known ? read(known) : mine, revision },
    sending: sending && { script: read(sending.script), key: sending.key },
    lastChange: lastChange && {
      ...lastChange,
      before: read(lastChange.before),
      after: read(lastChange.after),
    },
  };
}

const partKeysIn = (key: string, { script, known, sending, lastChange }: Kept): string[] =>
  [script, known, sending?.script, lastChange?.before, lastChange?.after]
    .flatMap((outline) => (outline ? namesIn(outline) : []))
    .map((name) => partKey(key, name));

/** While a save is under way, what it began from stays known: it may have to be sent again. */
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
