/*
 * Reads tags from server records that name their fields in either of two ways, and throws on one
 * without id or name.
 */
import type { RecordReader } from "../kernel/RecordReader";

export interface PostTag {
  readonly id: number;
  readonly name: string;
}

export const RECOMMENDED_TAG: PostTag = { id: -1, name: "推荐" };

export function readPostTag(record: RecordReader): PostTag {
  const id = record.optionalInteger("tag_id", "id");
  const name = record.filledText("name", "tag_name");
  if (id === undefined || !name) throw new Error("A tag without id or name");
  return { id, name };
}
