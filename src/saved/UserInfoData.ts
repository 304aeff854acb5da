/**
 * Holds a stored profile and, nested in it, the person's level. Both constructors copy the fields
 * they are given. As each field is optional, a partly filled profile is valid and readers must
 * expect undefined.
 */
type Details = Readonly<Record<string, unknown>>;

export class LevelInfo {
  readonly level?: number;
  readonly points?: number;
  readonly levelStart?: number;
  readonly nextLevelStart?: number;

  constructor(fields: Partial<LevelInfo> = {}) {
    // Field declarations take effect before this line, so they don't wipe the copied values.
    Object.assign(this, fields);
  }
}

/** A profile that the `userInfo` box may hold. */
export class UserInfoData {
  readonly isLogin?: boolean;
  readonly face?: string;
  readonly levelInfo?: LevelInfo;
  readonly mid?: number;
  readonly uname?: string;
  readonly vipStatus?: number;
  /**
   * The digits match the field numbers in `UserInfoDataAdapter`; 0, 2, 3, 4, 12 and 14 belong to
   * the fields with names.
   */
  readonly field1?: number;
  readonly field5?: number;
  readonly field6?: number;
  readonly field7?: number;
  readonly field8?: Details;
  readonly field9?: Details;
  readonly field10?: Details;
  readonly field11?: number;
  readonly field13?: number;
  readonly field15?: number;
  readonly field16?: number;
  readonly field17?: number;
  readonly field18?: Details;
  readonly field19?: number;
  readonly field20?: string;
  readonly field21?: Details;
  readonly field22?: boolean;
  readonly field23?: string;

  constructor(fields: Partial<UserInfoData> = {}) {
    Object.assign(this, fields);
  }
}
