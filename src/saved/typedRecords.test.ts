/*
 * Checks that records keep their values and classes when they are packed, cloned as for a box, and
 * unpacked.
 */
import { expect, it } from "vitest";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { LevelInfo, UserInfoData } from "../api/UserInfoData";
import { packRecords, unpackRecords } from "./typedRecords";

it("makes plain values of records and records of them, at any depth", () => {
  const levelInfo = new LevelInfo({ level: 3 });
  const person = new UserInfoData({ isLogin: true, uname: "晚晴", levelInfo });
  const value = { person, script: new ScriptModel({ id: "p1", title: "雾港来信" }), count: 2 };
  // A structured clone loses the classes of its objects, so they come back only by the marks that
  // packRecords sets.
  const unpacked = unpackRecords(structuredClone(packRecords(value)));
  expect(unpacked).toEqual(value);
  // toEqual ignores classes, so the nested record's class is checked by itself.
  expect(unpacked).toHaveProperty("person.levelInfo", expect.any(LevelInfo));
});
