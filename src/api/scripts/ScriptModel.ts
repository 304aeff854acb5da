/*
 * Holds a whole script with its characters, episodes and chat, and converts it from and to plain
 * maps. `fromMap` reads the parts through their own `fromMap`, then goes over the ids of dialogue
 * lines and chat messages, since those may repeat. New ids never change a part in place: the line,
 * its scene and its episode are all copied. `toMap` calls the `toMap` of the parts in turn.
 */
import { isRecord, readList, type RecordReader } from "../../kernel/RecordReader";
import { uniqueIds } from "../../kernel/uniqueIds";
import { CharacterModel } from "./CharacterModel";
import { ChatMessageModel } from "./ChatMessageModel";
import { EpisodeModel } from "./EpisodeModel";
import { ImmutableRecord } from "./ImmutableRecord";
import type { SceneModel } from "./SceneModel";

/** `fromMap` reads records of the phone, the server and the script assistant. */
export class ScriptModel extends ImmutableRecord {
  readonly id: string = "";
  readonly title: string = "";
  readonly description: string = "";
  readonly genre: string = "";
  readonly characters: readonly CharacterModel[] = [];
  readonly episodes: readonly EpisodeModel[] = [];
  readonly createdAt: Date = new Date(0);
  readonly updatedAt: Date = new Date(0);
  readonly userId?: string;
  readonly status: string = "draft";
  readonly settings?: Readonly<Record<string, unknown>>;
  readonly lastCached?: Date;
  /** The chat with the assistant, the oldest message first. */
  readonly dialogHistory: readonly ChatMessageModel[] = [];
  readonly coverImageUrl?: string;

  constructor(fields: Partial<ScriptModel> = {}) {
    super();
    Object.assign(this, fields);
  }

  static fromMap(record: RecordReader): ScriptModel {
    // Either the list of messages itself or a record that holds it as `messages`.
    const history = record.value("dialogHistory", "dialog_history");
    const settings = record.value("settings");
    return new ScriptModel({
      id: record.text("id"),
      title: record.text("title"),
      description: record.text("description", "overview"),
      genre: record.text("genre"),
      characters: record.list("characters", CharacterModel.fromMap),
      episodes: withUniqueLines(record.list("episodes", EpisodeModel.fromMap)),
      createdAt: record.date("createdAt", "created_at") ?? new Date(0),
      updatedAt: record.date("updatedAt", "updated_at") ?? new Date(0),
      userId: record.optionalText("userId", "user_id"),
      status: record.text("status") || "draft",
      settings: isRecord(settings) ? settings : undefined,
      lastCached: record.date("lastCached"),
      dialogHistory: readList(
        isRecord(history) ? history.messages : history,
        ChatMessageModel.fromMap,
      ).map(withUniqueId()),
      coverImageUrl: record.filledText("cover_image_url", "coverImageUrl"),
    });
  }

  /**
   * The cover goes out as `cover_image_url`, so its camelCase field is taken out of the spread
   * first. The description is written twice, also as `overview`; when both are read back,
   * `description` comes first.
   */
  toMap() {
    const { coverImageUrl, ...fields } = this;
    return {
      ...fields,
      characters: this.characters.map((character) => character.toMap()),
      episodes: this.episodes.map((episode) => episode.toMap()),
      createdAt: this.createdAt.getTime(),
      updatedAt: this.updatedAt.getTime(),
      lastCached: this.lastCached?.getTime(),
      dialogHistory: this.dialogHistory.map((message) => message.toMap()),
      cover_image_url: coverImageUrl,
      overview: this.description,
    };
  }
}

/** Other apps may give all lines that were written at once the same id, even in different scenes. */
function withUniqueLines(episodes: readonly EpisodeModel[]): EpisodeModel[] {
  // One function serves all episodes, because it has to know the ids given so far. A new one for
  // each scene would miss a line whose id is repeated in another scene.
  const unique = withUniqueId();
  const read = (scene: SceneModel) => scene.copyWith({ dialogues: scene.dialogues.map(unique) });
  return episodes.map((episode) => episode.copyWith({ scenes: episode.scenes.map(read) }));
}

/**
 * Each call makes its own `idOf`, so lines and messages are told apart separately, and a line may
 * share its id with a message. Use the returned function for the whole group in which ids must
 * differ.
 */
function withUniqueId() {
  const idOf = uniqueIds();
  // Generic, so that lines and messages keep their own types. TypeScript can't prove that an
  // object with just an `id` fits `Partial<Part>`, hence the cast.
  return <Part extends ImmutableRecord & { readonly id: string }>(part: Part): Part =>
    part.copyWith({ id: idOf(part.id) } as Partial<Part>);
}
