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

const keyOf = (id: string, owner: Owner) => ownedKey(`script_${id}`, owner);

export const scriptCopies = {
  read(id: string, owner: Owner): ScriptCopy | undefined {
    const kept = GStorage.projects.get(keyOf(id, owner));
    return isRecord(kept) ? readCopy(new RecordReader(kept)) : undefined;
  },

  /** A script like the server's is written once. */
  keep({ script, known, sending }: ScriptCopy, owner: Owner): Promise<void> {
    return GStorage.projects.put(keyOf(script.id, owner), {
      script: script.toMap(),
      known: known.script === script ? undefined : known.script.toMap(),
      revision: known.revision,
      sending: sending && { script: sending.script.toMap(), key: sending.key },
    });
  },

  delete: (id: string, owner: Owner): Promise<void> => GStorage.projects.delete(keyOf(id, owner)),
};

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
