import type { SavedScript } from "../api/scripts/projects";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { isRecord, RecordReader } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";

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
}

type Owner = string | undefined;

const UNSAVED = "unsaved_";

const keyOf = (id: string, owner: Owner) => ownedKey(`script_${id}`, owner);

export const scriptCopies = {
  read(id: string, owner: Owner): ScriptCopy | undefined {
    const kept = GStorage.projects.get(keyOf(id, owner));
    return isRecord(kept) ? readCopy(new RecordReader(kept)) : undefined;
  },

  /** A script like the server's is written once. */
  async keep({ script, known, sending }: ScriptCopy, owner: Owner): Promise<void> {
    const isSaved = known.script === script;
    await Promise.all([
      GStorage.projects.put(keyOf(script.id, owner), {
        script: script.toMap(),
        known: isSaved ? undefined : known.script.toMap(),
        revision: known.revision,
        sending: sending && { script: sending.script.toMap(), key: sending.key },
      }),
      markUnsaved(script.id, owner, !isSaved),
    ]);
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

function readCopy(record: RecordReader): ScriptCopy {
  const script = ScriptModel.fromMap(record.inner("script"));
  const sending = record.inner("sending");
  return {
    script,
    known: {
      script: record.value("known") ? ScriptModel.fromMap(record.inner("known")) : script,
      revision: record.integer("revision"),
    },
    sending: sending.filledText("key")
      ? { script: ScriptModel.fromMap(sending.inner("script")), key: sending.text("key") }
      : undefined,
  };
}
