/*
 * Tells the storage how to write and read the five classes of the script tree, each under a type
 * number of its own.
 */
import { RecordReader } from "../../kernel/RecordReader";
import type { RecordAdapter } from "../../storage/RecordAdapter";
import { CharacterModel } from "./CharacterModel";
import { DialogueModel } from "./DialogueModel";
import { EpisodeModel } from "./EpisodeModel";
import { SceneModel } from "./SceneModel";
import { ScriptModel } from "./ScriptModel";

interface TreeRecordClass<T> {
  new (): T;
  fromMap(record: RecordReader): T;
}

/** Lets boxes hold the records of the script tree. */
export const scriptAdapters: readonly RecordAdapter[] = [
  adapter(10, ScriptModel),
  adapter(11, CharacterModel),
  adapter(12, EpisodeModel),
  adapter(13, SceneModel),
  adapter(14, DialogueModel),
];

function adapter<T extends { toMap(): object }>(
  typeId: number,
  record: TreeRecordClass<T>,
): RecordAdapter<T> {
  return {
    typeId,
    record,
    // What is stored is the plain object from toMap, and fromMap builds the value again from those
    // fields. A field missing in either method is therefore lost in storage.
    write: (value) => value.toMap(),
    read: (fields) => record.fromMap(new RecordReader(fields)),
  };
}
