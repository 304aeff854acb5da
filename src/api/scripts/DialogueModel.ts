/*
 * Holds one line of a scene and converts it from and to maps. Reading accepts several names for
 * some fields, such as `line` or `text` for the content, but `toMap` writes just the names of the
 * class.
 */
import type { RecordReader } from "../../kernel/RecordReader";
import { ImmutableRecord } from "./ImmutableRecord";

export class DialogueModel extends ImmutableRecord {
  readonly id: string = "";
  readonly characterId: string = "";
  readonly characterName: string = "";
  readonly content: string = "";
  readonly emotion: string = "";
  readonly action: string = "";

  constructor(fields: Partial<DialogueModel> = {}) {
    super();
    Object.assign(this, fields);
  }

  static fromMap(record: RecordReader): DialogueModel {
    return new DialogueModel({
      id: record.text("id"),
      characterId: record.text("characterId", "character_id"),
      characterName: record.text("characterName", "character_name", "character"),
      content: record.text("content", "line", "text"),
      emotion: record.text("emotion"),
      action: record.text("action"),
    });
  }

  /**
   * All fields are strings, so a shallow copy shares nothing that could change.
   */
  toMap() {
    return { ...this };
  }
}
