import { beforeAll, expect, it } from "vitest";
import { GStorage } from "../../../storage/GStorage";
import { readBox } from "./readBox";

beforeAll(() => GStorage.init());

it("summarises projects and goes on after a damaged one", async () => {
  const script = { title: "雨夜", description: "一把伞", episodes: [{}], characters: [] };
  await GStorage.projects.put("a", { script });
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

it("shows no secrets, whether a value is one or holds one", async () => {
  await GStorage.setting.put("push_token", "geheim");
  await GStorage.setting.put("device", { name: "Phone", keys: { app_secret: ["geheim"] } });
  await GStorage.setting.put("reply", '{"access_token":"geheim","code":1}');
  const texts = JSON.stringify(readBox("setting"));
  expect(texts).toContain("Phone");
  expect(texts).not.toContain("geheim");
});
