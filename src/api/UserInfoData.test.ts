/*
 * Stores a profile with a nested level in the `userInfo` box and reads it back, on the in-memory
 * IndexedDB that this import installs globally.
 */
import "fake-indexeddb/auto";
import { expect, it } from "vitest";
import { GStorage } from "../storage/GStorage";
import { LevelInfo, levelInfoAdapter, UserInfoData, userInfoDataAdapter } from "./UserInfoData";

it("comes out of its box as it went in, level included", async () => {
  await GStorage.init([userInfoDataAdapter, levelInfoAdapter]);
  const record = new UserInfoData({ isLogin: true, uname: "晚晴", levelInfo: new LevelInfo(3) });
  await GStorage.userInfo.put("userInfoCache", record);
  const stored = GStorage.userInfo.get<UserInfoData>("userInfoCache");
  expect(stored).toEqual(record);
  // `toEqual` ignores classes, so only this line notices a level that came back as a plain map.
  expect(stored?.levelInfo).toBeInstanceOf(LevelInfo);
});
