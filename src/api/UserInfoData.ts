/*
 * Holds a person's profile and level as read-only records that pass to and from plain maps.
 * `fromMap` hands the reader's source to the constructor, which copies every key unchecked, and
 * `toMap` spreads the fields out again.
 */
import type { RecordReader } from "../kernel/RecordReader";

/** Where a person stands in the levels. */
export class LevelInfo {
  readonly level?: number;
  readonly points?: number;
  readonly levelStart?: number;
  readonly nextLevelStart?: number;

  constructor(fields: Partial<LevelInfo> = {}) {
    Object.assign(this, fields);
  }

  static fromMap({ source }: RecordReader): LevelInfo {
    return new LevelInfo(source);
  }

  toMap() {
    return { ...this };
  }
}

/** The profile that the `userInfo` box may hold. */
export class UserInfoData {
  readonly isLogin?: boolean;
  readonly mid?: number;
  readonly uname?: string;
  readonly face?: string;
  readonly vipStatus?: number;
  readonly levelInfo?: LevelInfo;

  constructor(fields: Partial<UserInfoData> = {}) {
    Object.assign(this, fields);
  }

  static fromMap({ source }: RecordReader): UserInfoData {
    return new UserInfoData(source);
  }

  toMap() {
    // The copy is shallow, so `levelInfo` is still the same `LevelInfo` object in it.
    return { ...this };
  }
}
