/*
 * Holds one face as a read-only record and converts it from and to plain fields. `fromMap` passes
 * what it reads to the constructor, which lays the given fields over the defaults, and `toMap`
 * turns the dates into milliseconds.
 */
import { RecordReader } from "../kernel/RecordReader";
import { ImmutableRecord } from "./scripts/ImmutableRecord";

/** Pictures of one person, whom the AI can show in shots. */
export class FaceModel extends ImmutableRecord {
  readonly id: string = "";
  readonly userId: string = "";
  readonly name: string = "";
  readonly description: string = "";
  readonly tags: readonly string[] = [];
  readonly imageUrls: readonly string[] = [];
  readonly isPublic: boolean = false;
  /** In yuan. */
  readonly price: number = 0;
  readonly createdAt: Date = new Date(0);
  readonly updatedAt: Date = new Date(0);
  readonly profession?: string;
  readonly isPurchased: boolean = false;
  readonly matchScore?: number;

  constructor(fields: Partial<FaceModel> = {}) {
    super();
    // Runs after the defaults are set, so given fields win. A key given as undefined also
    // overwrites its default, so the price of 0 stands only if `price` is left out.
    Object.assign(this, fields);
  }

  static fromMap(record: RecordReader): FaceModel {
    const [id, userId] = [record.filledText("id"), record.filledText("user_id", "userId")];
    if (!id || !userId) throw new TypeError("A face needs an id and an owner");
    // Without a creation date, 1970 is used, also for `updatedAt` if that is missing.
    const createdAt = record.date("created_at", "createdAt") ?? new Date(0);
    return new FaceModel({
      id,
      userId,
      name: record.text("name"),
      description: record.text("description"),
      tags: record.texts("tags"),
      imageUrls: record.texts("image_urls", "imageUrls"),
      isPublic: record.flag("is_public", "isPublic"),
      price: record.optionalNumber("price") ?? 0,
      createdAt,
      updatedAt: record.date("updated_at", "updatedAt") ?? createdAt,
      profession: record.filledText("profession"),
      isPurchased: record.flag("is_purchased", "isPurchased"),
      matchScore: record.optionalNumber("match_score", "matchScore"),
    });
  }

  /**
   * The keys are in camel case, such as `imageUrls`, which `fromMap` accepts as the second
   * spelling.
   */
  toMap() {
    return {
      ...this,
      createdAt: this.createdAt.getTime(),
      updatedAt: this.updatedAt.getTime(),
    };
  }
}
