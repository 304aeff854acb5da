/*
 * Checks the two pure steps of an export, without dialogs or saving: the order and wording of the
 * paragraphs, and the cleaning of file names.
 */
import { expect, it } from "vitest";
import { ScriptModel } from "../../api/scripts/ScriptModel";
import { RecordReader } from "../../kernel/RecordReader";
import { fileNameOf } from "./exportScript";
import { paragraphsOf } from "./paragraphsOf";

it("lists a script's paragraphs from the title to the last line", () => {
  // Lines and scenes use other keys here than the models do, such as "line" for the content and
  // "time" for timeOfDay, so reading these is covered too.
  const dialogues = [{ character: "林夏", line: "谁？", emotion: "警惕" }];
  const scenes = [{ sceneNumber: 1, location: "旧宅", time: "夜", action: "灯灭了。", dialogues }];
  const episodes = [{ episodeNumber: 1, title: "来信", scenes }];
  const characters = [{ name: "林夏", role: "主角", tags: ["冷静"] }];
  const script = ScriptModel.fromMap(new RecordReader({ title: "雨夜", characters, episodes }));
  // Genre and descriptions are missing and leave no empty paragraphs.
  expect(paragraphsOf(script).map(({ text }) => text)).toEqual([
    "雨夜",
    "人物",
    "林夏（主角）　冷静",
    "第1集　来信",
    "场景1　旧宅　夜",
    "灯灭了。",
    "林夏（警惕）：谁？",
  ]);
});

// In the second case trimming removes the line break, the two leading dots become one "_" and each
// slash another.
it.each([
  ["", "剧本"],
  ["../雨/夜\n", "__雨_夜"],
  ["第三条规矩", "第三条规矩"],
])("names the file of %j so that it stays in its folder", (title, name) => {
  expect(fileNameOf(title, ".txt")).toMatch(new RegExp(`^${name}_\\d+\\.txt$`));
});
