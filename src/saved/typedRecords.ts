import { FaceModel } from "../api/FaceModel";
import { CharacterModel } from "../api/scripts/CharacterModel";
import { DialogueModel } from "../api/scripts/DialogueModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { SceneModel } from "../api/scripts/SceneModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { LevelInfo, UserInfoData } from "../api/UserInfoData";
import { RecordReader } from "../kernel/RecordReader";

interface StoredRecord {
  toMap(): object;
}

interface RecordClass {
  new (): StoredRecord;
  fromMap(record: RecordReader): StoredRecord;
}

/** The records that boxes may hold. Their numbers mark them in storage: never change or reuse one. */
const TYPES = new Map<unknown, RecordClass>([
  [4, UserInfoData],
  [5, LevelInfo],
  [10, ScriptModel],
  [11, CharacterModel],
  [12, EpisodeModel],
  [13, SceneModel],
  [14, DialogueModel],
  [20, FaceModel],
]);

/** Holds the number of a packed record. No plain value has such a field. */
const TYPE = "#record";

/** Makes plain values of the records in `value`, so that a box can hold them. */
export function packRecords(value: unknown): unknown {
  const text = JSON.stringify(value, (_, inner) => {
    const type = [...TYPES].find(([, record]) => inner instanceof record);
    return type ? { [TYPE]: type[0], fields: inner.toMap() } : inner;
  });
  return JSON.parse(text);
}

/** Gives back the records in a value that came out of a box. */
export function unpackRecords(value: unknown): unknown {
  return JSON.parse(JSON.stringify(value), (_, inner) => {
    const type = TYPES.get(inner?.[TYPE]);
    return type ? type.fromMap(new RecordReader(inner.fields)) : inner;
  });
}
