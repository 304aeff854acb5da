import type { RecordAdapter } from "../storage/RecordAdapter";

/** Where a person stands in the levels. */
export class LevelInfo {
  constructor(
    readonly level?: number,
    readonly points?: number,
    readonly levelStart?: number,
    readonly nextLevelStart?: number,
  ) {}
}

/** The profile that the `userInfo` box may hold. */
export class UserInfoData {
  readonly isLogin?: boolean;
  readonly mid?: number;
  readonly uname?: string;
  readonly face?: string;
  readonly vipStatus?: number;
  readonly levelInfo?: LevelInfo;

  constructor(fields: Partial<UserInfoData>) {
    Object.assign(this, fields);
  }
}

export const userInfoDataAdapter: RecordAdapter<UserInfoData, Partial<UserInfoData>> = {
  typeId: 4,
  record: UserInfoData,
  write: (record) => ({ ...record }),
  read: (fields) => new UserInfoData(fields),
};

type LevelFields = [level?: number, points?: number, levelStart?: number, nextLevelStart?: number];

export const levelInfoAdapter: RecordAdapter<LevelInfo, LevelFields> = {
  typeId: 5,
  record: LevelInfo,
  write: (info) => [info.level, info.points, info.levelStart, info.nextLevelStart],
  read: (fields) => new LevelInfo(...fields),
};
