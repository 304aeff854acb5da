/*
 * Holds one character of a script and converts it from and to plain maps. Tags and the three named
 * traits overlap: `fromMap` keeps separate traits only where the tags can't reproduce them, and
 * the getters take the traits if there are some and the tags otherwise. `toMap` writes the traits
 * out by name, from which `fromMap` can work them out again.
 */
import type { RecordReader } from "../../kernel/RecordReader";
import { ImmutableRecord } from "./ImmutableRecord";

const TRAITS = ["personality", "background", "appearance"];

export const NEW_CHARACTER = "新角色";

/**
 * Blanks around the name don't count, so "  " and " 新角色 " are no names, while "新角色2" is one.
 */
export const isNamed = ({ name }: CharacterModel): boolean =>
  ![NEW_CHARACTER, ""].includes(name.trim());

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
  /** Personality, background and appearance. If missing, the first three `tags` stand for them. */
  readonly traits?: readonly string[];

  /**
   * Assigns here and not in the base class: the field defaults are set once `super()` returns, and
   * would overwrite the values.
   */
  constructor(fields: Partial<CharacterModel> = {}) {
    super();
    Object.assign(this, fields);
  }

  static fromMap(record: RecordReader): CharacterModel {
    const traits = TRAITS.map((name) => record.text(name));
    // Without a list of tags, the traits that aren't empty become the tags.
    const given = Array.isArray(record.value("tags")) ? record.texts("tags") : traits;
    const tags = given.filter(Boolean);
    // With the background "孤儿" and the tags ["孤儿"], index 0 compares "" with "孤儿". So the traits
    // are kept, as the tags alone would make "孤儿" the personality.
    const areMixedUp = traits.some((trait, index) => trait !== (tags[index] ?? ""));
    return new CharacterModel({
      id: record.text("id"),
      name: record.text("name"),
      description: record.text("description"),
      role: record.text("role"),
      projectId: record.optionalText("projectId", "project_id"),
      tags,
      createdAt: record.date("createdAt", "created_at"),
      updatedAt: record.date("updatedAt", "updated_at"),
      avatarUrl: record.filledText("avatarUrl", "avatar_url"),
      faceId: record.filledText("faceId", "face_id"),
      traits: areMixedUp && traits.some(Boolean) ? traits : undefined,
    });
  }

  get personality(): string {
    return this.trait(0);
  }

  get background(): string {
    return this.trait(1);
  }

  get appearance(): string {
    return this.trait(2);
  }

  /** Drops the former traits when the tags change, so that they are taken from the new tags. */
  override copyWith(changes: Partial<this>): this {
    // Traits that come along with the new tags still win, because `changes` is spread last.
    return super.copyWith("tags" in changes ? { traits: undefined, ...changes } : changes);
  }

  toMap() {
    const { traits: _, ...fields } = this;
    return {
      ...fields,
      createdAt: this.createdAt?.getTime(),
      updatedAt: this.updatedAt?.getTime(),
      personality: this.personality,
      background: this.background,
      appearance: this.appearance,
    };
  }

  private trait(index: number): string {
    return (this.traits ?? this.tags)[index] ?? "";
  }
}
