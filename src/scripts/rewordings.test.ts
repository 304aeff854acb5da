import { expect, it } from "vitest";
import { CharacterModel } from "../api/scripts/CharacterModel";
import { DialogueModel } from "../api/scripts/DialogueModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { SceneModel } from "../api/scripts/SceneModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { renameCharacter } from "./castNames";
import { changePart } from "./changePart";
import { withAnswer, withTheirs } from "./rewordings";

const sceneWith = (id: string) =>
  new SceneModel({ id, dialogues: [new DialogueModel({ id, characterName: "林夏" })] });

const script = new ScriptModel({
  description: "雨夜。林夏推开门。",
  characters: [new CharacterModel({ id: "lin", name: "林夏" })],
  episodes: [new EpisodeModel({ id: "episode", scenes: [sceneWith("first")] })],
});
const renamed = renameCharacter(script, "lin", "苏晴");
const rewritten = changePart(script, "episode", { scenes: [sceneWith("second")] });

it.each([
  ["this phone", withAnswer(script, renamed, rewritten)],
  ["another device", withTheirs(script, rewritten, renamed)],
])("replaces scenes in which %s has only renamed somebody, and doesn't mention them", (_, both) => {
  const dialogues = [{ characterName: "苏晴" }];
  expect(both.episodes[0]!.scenes).toMatchObject([{ id: "second", dialogues }]);
  expect(both.dialogHistory).toEqual([]);
});

it.each([
  ["somebody", renamed],
  ["somebody in the texts only", script],
])(
  "keeps an edited sentence once, with the new name, if another device renames %s",
  (_, theirs) => {
    const mine = script.copyWith({ description: "雨夜。林夏推开门，笑了。" });
    const others = theirs.copyWith({ description: "雨夜。苏晴推开门。" });
    expect(withTheirs(script, mine, others).description).toBe("雨夜。苏晴推开门，笑了。");
  },
);

it("takes nobody for renamed because another device has given a line to somebody else", () => {
  const cast = ["林夏", "苏晴"].map((name) => new CharacterModel({ id: name, name }));
  const both = script.copyWith({ characters: cast });
  const mine = both.copyWith({ description: "雨夜。林夏推开门，叫苏晴。" });
  const others = changePart(both, "first", { characterName: "苏晴" });
  const theirs = others.copyWith({ description: "雨夜。苏晴推开门。" });
  expect(withTheirs(both, mine, theirs).description).toContain("林夏推开门，叫苏晴。");

  const renamedBoth = renameCharacter(renameCharacter(both, "苏晴", "秦墨"), "林夏", "苏晴");
  const now = renamedBoth.copyWith({ description: "雨夜。苏晴推开门。" });
  expect(withTheirs(both, mine, now).description).toBe("雨夜。苏晴推开门，叫秦墨。");
});
