/*
 * Turns request bodies into typed parts of a script, with a limit on the size of each value it
 * reads by name. Each draft reader collects its fields through `Fields` and passes them to
 * `given`, which leaves out whatever came back undefined, so a draft holds only what there is to
 * save. `readEdition` builds a whole script from the same draft readers and adds the ids that
 * drafts do not carry. Dialogues and shots go the other way: their readers fill gaps with
 * defaults, so those records come out complete.
 */
import { randomUUID } from "node:crypto";
import { Fields } from "../Fields";
import type { Character, Dialogue, Draft, Edition, Episode, Project, Scene, Shot } from "./Project";

export const LONGEST_SCRIPT = 16 * 1024 * 1024;
/** A hundred long episodes with all their shots have two thirds as many. */
export const MOST_VALUES = { mostValues: 200_000 };
/** For the routes that take a whole script. */
export const WHOLE_SCRIPT = { bodyLimit: LONGEST_SCRIPT, config: MOST_VALUES };

/**
 * Holds for short labels too, such as genre, role, location and time of day, not only for titles.
 */
const TITLE = 1000;
/** A generous limit, as a field may hold two versions of a text after changes on two devices. */
const TEXT = 50_000;
const LINK = 2000;
/**
 * Shared by the ids of parts and messages, a scene's `episode_id` and the entries of `removed`, so
 * an id that can be saved can also be named for removal.
 */
const ID = 100;
/** The most characters, episodes or scenes that one save may bring. */
const MOST_PARTS = 3000;
const MOST_MESSAGES = 10_000;
/**
 * The count serves twice in `episodeDraft`, for the check that the list is there and for reading
 * its texts. Keep both on this one value.
 */
const CLIPS = { count: 100, length: LINK };
/**
 * One range for positions, for episode, scene and shot numbers, and for durations. The revision
 * has its own, as it may grow far beyond 10,000.
 */
const NUMBERS = { min: 0, max: 10_000 };

export function projectDraft(body: Fields): Draft<Project> {
  return given({
    title: body.optionalText("title", TITLE),
    description: body.optionalText("description", TEXT),
    genre: body.optionalText("genre", TITLE),
    status: body.optionalText("status", 20),
    cover_image_url: body.optionalText("cover_image_url", LINK),
    settings: body.json("settings", TEXT),
  });
}

export function characterDraft(body: Fields): Draft<Character> {
  return given({
    position: body.optionalInteger("position", NUMBERS),
    name: body.optionalText("name", TITLE),
    role: body.optionalText("role", TITLE),
    description: body.optionalText("description", TEXT),
    face_id: body.optionalText("face_id", 64),
    avatar_url: body.optionalText("avatar_url", LINK),
    personality: body.optionalText("personality", TEXT),
    background: body.optionalText("background", TEXT),
    appearance: body.optionalText("appearance", TEXT),
    tags: body.texts("tags", { count: 500, length: TEXT }),
  });
}

/**
 * The clips are read as texts only if `optionalList` finds a list. Otherwise its undefined passes
 * through `&&` and `given` drops the key, so a save that says nothing of clips does not look like
 * one that empties them. The status is put in lower case here, which `projectDraft` does not do.
 */
export function episodeDraft(body: Fields): Draft<Episode> {
  return given({
    episode_number: body.optionalInteger("episode_number", NUMBERS),
    title: body.optionalText("title", TITLE),
    description: body.optionalText("description", TEXT),
    status: body.optionalText("status", 20)?.toLowerCase(),
    duration_minutes: body.optionalInteger("duration_minutes", NUMBERS),
    final_video_url: body.optionalText("final_video_url", LINK),
    final_video_clips:
      body.optionalList("final_video_clips", CLIPS.count) && body.texts("final_video_clips", CLIPS),
    thumbnail_url: body.optionalText("thumbnail_url", LINK),
  });
}

/**
 * An undefined list stays undefined through `?.` and is dropped, while an empty list stays in the
 * draft as an empty list.
 */
export function sceneDraft(body: Fields): Draft<Scene> {
  return given({
    scene_number: body.optionalInteger("scene_number", NUMBERS),
    location: body.optionalText("location", TITLE),
    time_of_day: body.optionalText("time_of_day", TITLE),
    description: body.optionalText("description", TEXT),
    stage_direction: body.optionalText("stage_direction", TEXT),
    dialogues: body.optionalList("dialogues", 1000)?.map((line) => readDialogue(new Fields(line))),
    shots: body.optionalList("shots", 1000)?.map((shot) => readShot(new Fields(shot))),
  });
}

export function readEdition(body: Fields): Edition {
  const parts = <T>(name: string, read: (part: Fields) => T) =>
    body.list(name, MOST_PARTS).map((source) => {
      // The id is read outside the draft readers and written after the spread, so each part of an
      // edition has one, checked against the same limit.
      const part = new Fields(source);
      return { ...read(part), id: part.text("id", ID) };
    });
  return {
    revision: body.integer("revision", { min: 0, max: Number.MAX_SAFE_INTEGER }),
    project: projectDraft(body.inner("project")),
    characters: parts("characters", characterDraft),
    episodes: parts("episodes", episodeDraft),
    scenes: parts("scenes", (scene) => ({
      ...sceneDraft(scene),
      episode_id: scene.text("episode_id", ID),
    })),
    messages: readMessages(body),
    removed: body.texts("removed", { count: MOST_PARTS * 3, length: ID }),
  };
}

/**
 * Only the id is checked. All other fields of a message are kept as they came, and the id that was
 * read is written last, over the one in the spread.
 */
export function readMessages(body: Fields): Record<string, unknown>[] {
  return body.list("messages", MOST_MESSAGES).map((message) => ({
    ...(message as object),
    id: new Fields(message).text("id", ID),
  }));
}

function readDialogue(line: Fields): Dialogue {
  // Takes the first name that holds a non-empty text, so `characterId: ""` with `character_id:
  // "c7"` gives "c7". If none does, the result is an empty text, never undefined.
  const text = (...names: string[]) =>
    names.map((name) => line.optionalText(name, TEXT)).find(Boolean) ?? "";
  // A line without an id gets a random one at each reading, so reading the same body twice gives
  // it two different ids.
  return {
    id: text("id") || randomUUID(),
    character_id: text("characterId", "character_id"),
    character_name: text("characterName", "character_name"),
    content: text("content", "text"),
    emotion: text("emotion"),
    action: text("action"),
  };
}

function readShot(shot: Fields): Shot {
  // Unlike the helper in `readDialogue`, this knows one spelling for each field. The two statuses
  // use `||` on its result, so that an empty status also becomes "pending".
  const text = (name: string) => shot.optionalText(name, TEXT) ?? "";
  return {
    shot_number: shot.integer("shot_number", NUMBERS),
    shot_type: text("shot_type"),
    duration: shot.optionalInteger("duration", NUMBERS) ?? 0,
    description: text("description"),
    image_prompt: text("image_prompt"),
    video_prompt: text("video_prompt"),
    image_generation_status: text("image_generation_status") || "pending",
    video_generation_status: text("video_generation_status") || "pending",
    generated_images: shot.texts("generated_images", { count: 100, length: LINK }),
    selected_image_url: text("selected_image_url"),
    image_ratio: text("image_ratio"),
    generated_video_url: text("generated_video_url"),
    video_image_url: text("video_image_url"),
    video_ratio: text("video_ratio"),
  };
}

/**
 * Drops keys whose value is undefined and nothing else: `{ title: "", genre: undefined }` becomes
 * `{ title: "" }`. Null, 0 and empty lists stay, as they are values to save. It looks only at the
 * top level, not into nested records.
 */
function given<T extends object>(fields: T): { [K in keyof T]?: Exclude<T[K], undefined> } {
  const entries = Object.entries(fields).filter(([, value]) => value !== undefined);
  return Object.fromEntries(entries) as { [K in keyof T]?: Exclude<T[K], undefined> };
}
