import type { RecordReader } from "../kernel/RecordReader";

/** Missing texts are empty. */
export interface Person {
  readonly id: string;
  readonly name: string;
  readonly avatarUrl: string;
  readonly bio: string;
  /** Whether the signed-in person followed this one at the time of loading. `follows` has the current state. */
  readonly isFollowed?: boolean | undefined;
}

export type KnownPerson = Pick<Person, "id"> & Partial<Person>;

const IDS = [
  "user_id",
  "userid",
  "id",
  "be_user_id",
  "followed_user_id",
  "follower_id",
  "fan_user_id",
  "to_user_id",
  "from_user_id",
];
const NAMES = ["user_name", "nickname", "user_nick", "nick_name", "username", "name"];
const AVATARS = ["user_head_url", "avatar_url", "head_url", "avatar", "head_img", "user_avatar"];
const BIOS = [
  "user_bio",
  "bio",
  "signature",
  "personal_signature",
  "sign",
  "desc",
  "intro",
  "introduction",
  "description",
];

export function readPerson(record: RecordReader): Person {
  // An emptied signature must not give way to an older one under another name.
  const bio = BIOS.find((name) => record.value(name) !== undefined);
  return {
    id: record.filledText(...IDS) ?? "",
    name: record.filledText(...NAMES, "be_user_name") ?? "",
    avatarUrl: record.filledText(...AVATARS, "be_user_head_url") ?? "",
    bio: (bio && record.filledText(bio)) ?? "",
    isFollowed: tieIn(record, "followed_status", "is_followed", "followed", "be_followed"),
  };
}

/** Whether people follow each other. Some servers have a number for each kind of tie, and 0 for none. */
export function tieIn(record: RecordReader, ...names: string[]): boolean | undefined {
  const value = record.value(...names);
  return typeof value === "number" ? value !== 0 : record.optionalFlag(...names);
}
