// Records may be stored with these type ids and field numbers, so never change them. Give new fields new
// numbers, from 100 on.

import { FaceModel } from "../api/FaceModel";
import { CharacterModel } from "../api/scripts/CharacterModel";
import { ChatMessageModel } from "../api/scripts/ChatMessageModel";
import { DialogueModel } from "../api/scripts/DialogueModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { SceneModel } from "../api/scripts/SceneModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { ShotModel } from "../api/scripts/ShotModel";
import { RecordReader } from "../kernel/RecordReader";
import {
  date,
  flag,
  integer,
  isTypedRecord,
  type Kind,
  listOf,
  map,
  real,
  RecordAdapter,
  text,
} from "../storage/RecordAdapter";
import { LevelInfo, UserInfoData } from "./UserInfoData";

/**
 * Model classes fit this through their static `fromMap`, so the class itself can be passed.
 */
interface Mapped<T> {
  fromMap(record: RecordReader): T;
}

/**
 * Stores a model as a plain map, for models without a type id of their own. What must stay the
 * same for these are the field names in `toMap` and `fromMap`, as no numbers are stored.
 */
const mapOf = <T extends { toMap(): object }>(Model: Mapped<T>): Kind<T> => ({
  write: (record) => record.toMap(),
  read: (stored) => Model.fromMap(new RecordReader(map.read(stored))),
});

/**
 * None of these has a number of its own in `CharacterModelAdapter`; they are stored together under
 * `traits`.
 */
type Trait = "personality" | "background" | "appearance";

/**
 * Each entry gives a property its field number and the kind that reads and writes the value.
 * Adapters are defined from the inside out, because one that names a later `const` would throw
 * while the module loads.
 */
export const LevelInfoAdapter = new RecordAdapter(5, LevelInfo, {
  level: [0, integer],
  points: [1, integer],
  levelStart: [2, integer],
  nextLevelStart: [3, integer],
});

/**
 * Nothing is required, so a record with only fields 4 and 12 gives a profile with just `mid` and
 * `uname`. Integers lose their fraction, 3.9 becoming 3, while `field6` is real. Only the numbers
 * are stored, so a property can be renamed here as long as its number stays.
 */
export const UserInfoDataAdapter = new RecordAdapter(4, UserInfoData, {
  isLogin: [0, flag],
  field1: [1, integer],
  face: [2, text],
  levelInfo: [3, LevelInfoAdapter],
  mid: [4, integer],
  field5: [5, integer],
  field6: [6, real],
  field7: [7, integer],
  field8: [8, map],
  field9: [9, map],
  field10: [10, map],
  field11: [11, integer],
  uname: [12, text],
  field13: [13, integer],
  vipStatus: [14, integer],
  field15: [15, integer],
  field16: [16, integer],
  field17: [17, integer],
  field18: [18, map],
  field19: [19, integer],
  field20: [20, text],
  field21: [21, map],
  field22: [22, flag],
  field23: [23, text],
});

/**
 * A required field that is missing or null makes the read fail, for example with "needs its
 * emotion". An empty text is a value and passes.
 */
export const DialogueModelAdapter = new RecordAdapter(14, DialogueModel, {
  id: [0, text, "required"],
  characterId: [1, text, "required"],
  characterName: [2, text, "required"],
  content: [3, text, "required"],
  emotion: [4, text, "required"],
  action: [5, text, "required"],
});

/**
 * Dialogues are nested typed records, but shots are maps. Fields from `episodeId` on may be
 * absent.
 */
export const SceneModelAdapter = new RecordAdapter(13, SceneModel, {
  id: [0, text, "required"],
  sceneNumber: [1, integer, "required"],
  location: [2, text, "required"],
  timeOfDay: [3, text, "required"],
  description: [4, text, "required"],
  dialogues: [5, listOf(DialogueModelAdapter), "required"],
  stageDirection: [6, text, "required"],
  episodeId: [7, text],
  createdAt: [8, date],
  updatedAt: [9, date],
  shots: [10, listOf(mapOf(ShotModel))],
});

/**
 * The clips are numbered from the range for new fields and aren't required, so records stored
 * without them can still be read.
 */
export const EpisodeModelAdapter = new RecordAdapter(12, EpisodeModel, {
  id: [0, text, "required"],
  episodeNumber: [1, integer, "required"],
  title: [2, text, "required"],
  description: [3, text, "required"],
  scenes: [4, listOf(SceneModelAdapter), "required"],
  createdAt: [5, date, "required"],
  updatedAt: [6, date, "required"],
  projectId: [7, text],
  status: [8, text],
  durationMinutes: [9, integer],
  finalVideoUrl: [10, text],
  thumbnailUrl: [11, text],
  finalVideoClips: [100, listOf(text)],
});

/**
 * For a character with only a background, `tags` holds ["孤儿"], which doesn't say which trait it
 * is. `traits` holds ["", "孤儿", ""], where the position tells. Reordering that list would mix up
 * stored traits.
 */
export const CharacterModelAdapter = new RecordAdapter<CharacterModel, Trait>(11, CharacterModel, {
  id: [0, text, "required"],
  name: [1, text, "required"],
  description: [2, text, "required"],
  role: [3, text, "required"],
  projectId: [4, text],
  tags: [5, listOf(text)],
  createdAt: [6, date],
  updatedAt: [7, date],
  avatarUrl: [8, text],
  faceId: [9, text],
  traits: [100, listOf(text)],
});

/**
 * The outermost record: characters and episodes bring their own adapters, and the chat is stored
 * as maps. Dates are written as milliseconds since 1970, such as 1750000000000.
 */
export const ScriptModelAdapter = new RecordAdapter(10, ScriptModel, {
  id: [0, text, "required"],
  title: [1, text, "required"],
  description: [2, text, "required"],
  genre: [3, text, "required"],
  characters: [4, listOf(CharacterModelAdapter), "required"],
  episodes: [5, listOf(EpisodeModelAdapter), "required"],
  createdAt: [6, date, "required"],
  updatedAt: [7, date, "required"],
  userId: [8, text],
  status: [9, text],
  settings: [10, map],
  lastCached: [11, date],
  dialogHistory: [12, listOf(mapOf(ChatMessageModel))],
  coverImageUrl: [100, text],
});

/**
 * The type is widened because number 13 needs a property to belong to. A face without a
 * `lastCached` is written with null there.
 */
export const FaceModelAdapter = new RecordAdapter<FaceModel & { readonly lastCached?: Date }>(
  20,
  FaceModel,
  {
    id: [0, text, "required"],
    userId: [1, text, "required"],
    name: [2, text, "required"],
    description: [3, text],
    tags: [4, listOf(text)],
    imageUrls: [5, listOf(text)],
    isPublic: [6, flag],
    price: [7, real],
    createdAt: [8, date, "required"],
    updatedAt: [9, date, "required"],
    profession: [10, text],
    isPurchased: [11, flag],
    matchScore: [12, real],
    lastCached: [13, date],
  },
);

/**
 * The type ids are 4, 5, 10 to 14 and 20, none used twice. Shots and chat messages have no entry,
 * since they are stored as maps inside other records.
 */
export const RECORD_ADAPTERS = [
  UserInfoDataAdapter,
  LevelInfoAdapter,
  ScriptModelAdapter,
  CharacterModelAdapter,
  EpisodeModelAdapter,
  SceneModelAdapter,
  DialogueModelAdapter,
  FaceModelAdapter,
];

/** Also reads records with a type id. The app no longer writes them, but phones may still hold some. */
const typedOrMap =
  <T>(adapter: Kind<T>, Model: Mapped<T>) =>
  (record: RecordReader): T =>
    isTypedRecord(record.source) ? adapter.read(record.source) : Model.fromMap(record);

/**
 * The form of each record decides: one with a type id is read by field numbers, any other by names
 * through `fromMap`. A list may thus hold both.
 */
export const readKeptScript = typedOrMap(ScriptModelAdapter, ScriptModel);
/**
 * The type argument leaves `lastCached` out, so callers get a plain `FaceModel`.
 */
export const readKeptFace = typedOrMap<FaceModel>(FaceModelAdapter, FaceModel);
