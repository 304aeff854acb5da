import type { SavedScript } from "../api/scripts/projects";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { isRecord, RecordReader } from "../kernel/RecordReader";
import { readKeptScript } from "../saved/adapters";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import { type Rewording, withTheirs } from "./rewordings";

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
  /** Another one each time that it is kept, so that a tab can tell its own from another's. */
  readonly stamp?: string | undefined;
}

type Owner = string | undefined;

const UNSAVED = "unsaved_";

const keyOf = (id: string, owner: Owner) => ownedKey(`script_${id}`, owner);

export const scriptCopies = {
  read(id: string, owner: Owner): ScriptCopy | undefined {
    const kept = GStorage.projects.get(keyOf(id, owner));
    return isRecord(kept) ? readCopy(new RecordReader(kept)) : undefined;
  },

  /**
   * Gives what is kept now. That is more than `copy` when another tab has kept changes since this one
   * had `seen` the script.
   */
  async keep(copy: ScriptCopy, seen: ScriptCopy, owner: Owner): Promise<ScriptCopy> {
    const mine = { ...copy, stamp: crypto.randomUUID() };
    const record = recordOf(mine);
    let kept = mine;
    await GStorage.projects.change(keyOf(copy.script.id, owner), (stored) => {
      const isForeign = isRecord(stored) && stored.stamp !== seen.stamp;
      kept = isForeign ? join(seen, mine, readCopy(new RecordReader(stored))) : mine;
      return isForeign ? recordOf(kept) : record;
    });
    await markUnsaved(copy.script.id, owner, kept.known.script !== kept.script);
    return kept;
  },

  async delete(id: string, owner: Owner): Promise<void> {
    await GStorage.projects.deleteAll([keyOf(id, owner), UNSAVED + keyOf(id, owner)]);
  },

  /** What waits on this phone to be saved. */
  unsaved(owner: Owner): ScriptModel[] {
    const marks = GStorage.projects.keys().filter((key) => key.startsWith(UNSAVED));
    return marks
      .map((mark) => GStorage.projects.get(mark, ""))
      .filter((id) => marks.includes(UNSAVED + keyOf(id, owner)))
      .flatMap((id) => this.read(id, owner)?.script ?? []);
  },
};

/** A mark of its own: a list then needn't read all copies to find these. */
async function markUnsaved(id: string, owner: Owner, isUnsaved: boolean): Promise<void> {
  const mark = UNSAVED + keyOf(id, owner);
  const marked = isUnsaved ? id : undefined;
  if (GStorage.projects.get(mark) !== marked) await GStorage.projects.put(mark, marked);
}

/** While a save is under way, what it began from stays known: it may have to be sent again. */
function join<Mine extends ScriptCopy>(seen: ScriptCopy, mine: Mine, theirs: ScriptCopy): Mine {
  const isNewer = !mine.sending && theirs.known.revision > mine.known.revision;
  return {
    ...mine,
    script: withTheirs(seen.script, mine.script, theirs.script, mine.rewordings),
    rewordings: mine.rewordings?.length ? mine.rewordings : theirs.rewordings,
    known: isNewer ? theirs.known : mine.known,
  };
}

/** A script like the server's is written once. */
const recordOf = ({ script, known, sending, rewordings, stamp }: ScriptCopy) => ({
  script: script.toMap(),
  known: known.script === script ? undefined : known.script.toMap(),
  revision: known.revision,
  sending: sending && { script: sending.script.toMap(), key: sending.key },
  rewordings,
  stamp,
});

function readCopy(record: RecordReader): ScriptCopy {
  const script = readKeptScript(record.inner("script"));
  const sending = record.inner("sending");
  return {
    script,
    known: {
      script: record.value("known") ? readKeptScript(record.inner("known")) : script,
      revision: record.integer("revision"),
    },
    sending: sending.filledText("key")
      ? { script: readKeptScript(sending.inner("script")), key: sending.text("key") }
      : undefined,
    rewordings: record.list("rewordings", (each) => ({
      from: each.text("from"),
      to: each.text("to"),
    })),
    stamp: record.optionalText("stamp"),
  };
}
