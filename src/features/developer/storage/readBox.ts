/*
 * Turns the contents of a storage box into rows of text for display. For each key a summary is
 * chosen by box, key and shape of the value; its type is then split off and its other fields
 * become texts with secrets masked. Typed records are tried before plain ones, and a value that
 * fits no special case is shown whole.
 */
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { isRecord, RecordReader } from "../../../kernel/RecordReader";
import {
  readKeptScript,
  RECORD_ADAPTERS,
  ScriptModelAdapter,
  UserInfoDataAdapter,
} from "../../../saved/adapters";
import type { UserInfoData } from "../../../saved/UserInfoData";
import { isSecretName, maskedJson, maskSecrets } from "../../../services/maskSecrets";
import { GStorage } from "../../../storage/GStorage";

/**
 * Each name must be a property of GStorage, as readBox looks the box up by it. BoxName is derived
 * from this list, so the two cannot drift apart.
 */
export const BOX_NAMES = [
  "userInfo",
  "localCache",
  "setting",
  "historyword",
  "video",
  "projects",
  "folders",
] as const;

export type BoxName = (typeof BOX_NAMES)[number];

interface Summary {
  readonly type: string;
  readonly [name: string]: unknown;
}

export interface Row {
  readonly key: string;
  readonly type: string;
  readonly fields: Readonly<Record<string, string>>;
}

export function readBox(name: BoxName): Row[] {
  const rows: Row[] = [];
  // The try spans the whole loop: a value that throws ends the listing, but the rows before it
  // stay and the failure comes last as a row of its own. A script that cannot be parsed does not
  // get this far, because summariseProject catches it.
  try {
    for (const key of GStorage[name].keys()) {
      const { type, ...fields } = summarise(name, key, GStorage[name].get(key));
      // A secret key hides the text of every field, whatever the fields are called; the key and
      // the type stay readable.
      const texts = Object.entries(fields).map(([field, value]) => [
        field,
        isSecretName(key) ? "***" : textOf(value),
      ]);
      rows.push({ key, type, fields: Object.fromEntries(texts) });
    }
  } catch (failure) {
    rows.push({ key: "error", type: "String", fields: { value: String(failure) } });
  }
  return rows;
}

function summarise(name: BoxName, key: string, value: unknown): Summary {
  if (name === "userInfo" && UserInfoDataAdapter.holds(value))
    return summariseUser(UserInfoDataAdapter.read(value));
  // The box may hold a bare script record in place of a project around one.
  if (name === "projects" && ScriptModelAdapter.holds(value))
    return summariseTypedScript(ScriptModelAdapter.read(value));
  if (isRecord(value)) {
    const record = new RecordReader(value);
    if (name === "projects") return summariseProject(key, record);
    // The prefix alone is not enough: a value under such a key that is no record gets the general
    // summary below.
    if (name === "localCache" && key.startsWith("script_")) return summariseScript(record);
    if (name === "localCache" && key.startsWith("face_")) return summariseFace(record);
  }
  return { type: typeOf(value), value: withFieldNames(value) };
}

/** Replaces the field numbers in a typed record by the fields' names. */
function withFieldNames(value: unknown): unknown {
  // Lists are searched to any depth, but a plain record is returned as it is, without a look at
  // its properties.
  if (Array.isArray(value)) return value.map(withFieldNames);
  return RECORD_ADAPTERS.find((adapter) => adapter.holds(value))?.read(value) ?? value;
}

const summariseUser = (user: UserInfoData): Summary => ({
  type: "UserInfoData",
  isLogin: user.isLogin,
  uname: user.uname,
  mid: user.mid,
  face: user.face,
  vipStatus: user.vipStatus,
  levelInfo: user.levelInfo,
});

const summariseTypedScript = (script: ScriptModel): Summary => ({
  type: "ScriptModel",
  id: script.id,
  title: script.title,
  overview: script.description,
  genre: script.genre,
  charactersCount: script.characters.length,
  episodesCount: script.episodes.length,
  createdAt: dateText(script.createdAt),
  updatedAt: dateText(script.updatedAt),
});

const summariseScript = (script: RecordReader): Summary => ({
  type: "Script Cache",
  id: script.value("id") ?? "Unknown",
  title: script.value("title") ?? "Untitled",
  genre: script.value("genre") ?? "Unknown",
  status: script.value("status") ?? "Unknown",
  createdAt: script.value("createdAt") ?? "Unknown",
  episodesCount: lengthOf(script.value("episodes")),
  charactersCount: lengthOf(script.value("characters")),
});

const summariseFace = (face: RecordReader): Summary => ({
  type: "Face Cache",
  id: face.value("id") ?? "Unknown",
  name: face.value("name") ?? "Unnamed",
  isPublic: face.value("isPublic") ?? false,
  isPurchased: face.value("isPurchased") ?? false,
  imageCount: lengthOf(face.value("imageUrls")),
});

function summariseProject(key: string, project: RecordReader): Summary {
  // A project without an id goes by its key in the box.
  const id = project.value("id") ?? key;
  const state = {
    status: project.value("status") ?? "Unknown",
    createdAt: project.value("createdAt") ?? "Unknown",
    lastUpdatedAt: project.value("lastUpdatedAt") ?? "Unknown",
  };
  const stored = project.value("script");
  // Only an absent script makes a plain project. One of the wrong shape, such as the number 5,
  // goes on and ends as a parse error.
  if (stored === undefined)
    return { type: "Project", id, title: project.value("title") ?? "Untitled", ...state };
  let script: ScriptModel;
  try {
    // Thrown inside the try, so a wrong shape and a failed read give the same kind of row.
    if (!isRecord(stored)) throw new TypeError("Invalid script data format");
    script = readKeptScript(new RecordReader(stored));
  } catch (failure) {
    const error = (failure as Error).message;
    return { type: "Project (Script Parse Error)", error, rawData: project.source };
  }
  // The project's own title and genre win over the script's. An empty string wins too, since only
  // null and undefined give way.
  return {
    type: "Project with Script",
    projectId: id,
    title: project.value("title") ?? script.title,
    genre: project.value("genre") ?? script.genre,
    scriptTitle: script.title,
    scriptOverview: script.description,
    charactersCount: script.characters.length,
    episodesCount: script.episodes.length,
    ...state,
  };
}

/**
 * A missing list counts as 0, because the default stands in for undefined. Null or another value
 * that is no list throws, which for a cached script or face ends the listing in readBox.
 */
function lengthOf(list: unknown = []): number {
  if (!Array.isArray(list)) throw new TypeError(`Not a list: ${typeOf(list)}`);
  return list.length;
}

/**
 * Object() wraps primitives, so 5 gives "Number" and a text "String"; null and undefined become an
 * empty object and give "Object".
 */
const typeOf = (value: unknown): string => Object(value).constructor.name;

/** Formats a local time as "2025-01-31 09:05:07.123". The Swedish locale writes dates in this way. */
const dateText = (time: Date) =>
  `${time.toLocaleString("sv")}.${String(time.getMilliseconds()).padStart(3, "0")}`;

/**
 * Strings are shown without quotes, other values as JSON. Undefined is turned into null first, as
 * JSON has no form for it.
 */
const textOf = (value: unknown) =>
  typeof value === "string" ? maskSecrets(value) : maskedJson(value ?? null);
