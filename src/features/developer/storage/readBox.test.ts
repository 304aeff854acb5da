/*
 * Checks the texts that readBox makes of stored values: summaries, typed records, damaged projects
 * and masked secrets. The tests share the GStorage boxes, and what one writes is still there for
 * the next, so a test that expects the exact rows of a box used before must clear it first.
 */
import { beforeAll, expect, it } from "vitest";
import { FaceModel } from "../../../api/FaceModel";
import { ScriptModel } from "../../../api/scripts/ScriptModel";
import { FaceModelAdapter, ScriptModelAdapter } from "../../../saved/adapters";
import { GStorage } from "../../../storage/GStorage";
import { readBox } from "./readBox";

beforeAll(() => GStorage.init());

it("summarises projects and goes on after a damaged one", async () => {
  // This project has no id or title of its own, so the box key becomes its projectId and the title
  // comes from the script.
  const script = { title: "雨夜", description: "一把伞", episodes: [{}], characters: [] };
  await GStorage.projects.put("a", { script });
  // A number is no script record: the project becomes an error row, and "c" after it is still
  // read.
  await GStorage.projects.put("b", { script: 5 });
  await GStorage.projects.put("c", { id: 7, title: "空" });
  expect(readBox("projects")).toMatchObject([
    {
      key: "a",
      type: "Project with Script",
      fields: { projectId: "a", title: "雨夜", episodesCount: "1" },
    },
    {
      key: "b",
      type: "Project (Script Parse Error)",
      fields: { error: "Invalid script data format" },
    },
    { key: "c", type: "Project", fields: { id: "7", title: "空", status: "Unknown" } },
  ]);
});

it("shows typed records by the names of their fields", async () => {
  // Months count from 0 and the last argument is milliseconds, hence "-01-" and ".012" in the
  // expected text.
  const createdAt = new Date(2025, 0, 31, 9, 5, 7, 12);
  const script = ScriptModelAdapter.write(new ScriptModel({ title: "雨夜", createdAt }));
  await GStorage.projects.clear();
  // Cut to its first five fields, the record ends too early for its reader, and the reader's
  // message becomes the error shown.
  await GStorage.projects.put("a", { script: { ...script, fields: script.fields.slice(0, 5) } });
  await GStorage.projects.put("b", script);
  await GStorage.projects.put("c", { script });
  expect(readBox("projects")).toMatchObject([
    { type: "Project (Script Parse Error)", fields: { error: "Not enough bytes available." } },
    { type: "ScriptModel", fields: { title: "雨夜", createdAt: "2025-01-31 09:05:07.012" } },
    { type: "Project with Script", fields: { scriptTitle: "雨夜" } },
  ]);

  // The list starts with the count of fields, followed by pairs of number and value: here one
  // field, number 0, with the value 6. The user record below has three, and its face, which is not
  // among them, reads as null.
  const level = { $type: 5, fields: [1, 0, 6] };
  await GStorage.userInfo.put("me", { $type: 4, fields: [3, 3, level, 4, 7, 12, "小雨"] });
  expect(readBox("userInfo")).toMatchObject([
    {
      type: "UserInfoData",
      fields: { uname: "小雨", mid: "7", face: "null", levelInfo: expect.stringContaining("6") },
    },
  ]);

  // The record lies inside a list, so the field names must be put in for the elements too.
  await GStorage.localCache.put("faces", [FaceModelAdapter.write(new FaceModel({ name: "林" }))]);
  expect(readBox("localCache")[0]?.fields.value).toContain('"name": "林"');
});

it("shows no secrets, whether a value is one or holds one", async () => {
  // Three places for a secret: under a telling key, under a telling name inside a record, and in
  // JSON kept as a string.
  await GStorage.setting.put("push_token", "geheim");
  await GStorage.setting.put("device", { name: "Phone", keys: { app_secret: ["geheim"] } });
  await GStorage.setting.put("reply", '{"access_token":"geheim","code":1}');
  const texts = JSON.stringify(readBox("setting"));
  expect(texts).toContain("Phone");
  expect(texts).not.toContain("geheim");
});
