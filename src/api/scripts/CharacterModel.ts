import type { RecordReader } from "../../kernel/RecordReader";
import { ImmutableRecord } from "./ImmutableRecord";

export class CharacterModel extends ImmutableRecord {
  readonly id: string = "";
  readonly name: string = "";
  readonly description: string = "";
  readonly role: string = "";
  readonly projectId?: string;
  readonly tags: readonly string[] = [];
  readonly createdAt?: Date;
  readonly updatedAt?: Date;
  readonly avatarUrl?: string;
  readonly faceId?: string;
  readonly personality: string = "";
  readonly background: string = "";
  readonly appearance: string = "";

  constructor(fields: Partial<CharacterModel> = {}) {
    super();
    Object.assign(this, fields);
  }

  /** Characters come with tags, with the three traits, or with both; either stands in for the other. */
  static fromMap(record: RecordReader): CharacterModel {
    const traits = ["personality", "background", "appearance"].map((name) => record.text(name));
    const tags = Array.isArray(record.value("tags")) ? record.texts("tags") : traits;
    const hasTraits = traits.some(Boolean);
    const [personality, background, appearance] = hasTraits ? traits : tags;
    return new CharacterModel({
      id: record.text("id"),
      name: record.text("name"),
      description: record.text("description"),
      role: record.text("role"),
      projectId: record.optionalText("projectId", "project_id"),
      tags: tags.filter(Boolean),
      createdAt: record.date("createdAt", "created_at"),
      updatedAt: record.date("updatedAt", "updated_at"),
      avatarUrl: record.filledText("avatarUrl", "avatar_url"),
      faceId: record.filledText("faceId", "face_id"),
      personality: personality ?? "",
      background: background ?? "",
      appearance: appearance ?? "",
    });
  }

  toMap() {
    return {
      ...this,
      createdAt: this.createdAt?.getTime(),
      updatedAt: this.updatedAt?.getTime(),
    };
  }
}
