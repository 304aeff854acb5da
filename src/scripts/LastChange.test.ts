/*
 * Runs undone on one change after the script was edited further, and compares the result with the
 * script that should remain. The rows build their versions from one small script with changePart,
 * removeParts and renameCharacter. They differ in what came later: edits of the same line or
 * another one, added or deleted parts, or a scene into which another device has written.
 */
import { expect, it } from "vitest";
import { CharacterModel } from "../api/scripts/CharacterModel";
import { DialogueModel } from "../api/scripts/DialogueModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { SceneModel } from "../api/scripts/SceneModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { renameCharacter } from "./castNames";
import { changePart, removeParts } from "./changePart";
import { undone } from "./LastChange";
import { isSame } from "./merge";

const person = (id: string, name = id) => new CharacterModel({ id, name });
const episode = (id: string, episodeNumber: number, scenes: SceneModel[] = []) =>
  new EpisodeModel({ id, episodeNumber, title: id, scenes });

const line = (characterName: string, characterId: string) =>
  new DialogueModel({ id: characterId, characterId, characterName, content: "走。" });
/**
 * The second line's speaker is no longer in the cast. When 林夏 is renamed to 苏晴 and back, this line
 * must still say 苏晴.
 */
const scene = new SceneModel({
  id: "scene",
  sceneNumber: 1,
  description: "雨夜。林夏推开门。",
  dialogues: [line("林夏", "林夏"), line("苏晴", "deleted")],
});
/**
 * Has the same number as `scene`. If both stay in the episode, the former one moves to 2, and
 * undoing has to give it 1 again.
 */
const rewritten = new SceneModel({ id: "rewritten", sceneNumber: 1, description: "码头。" });
const before = new ScriptModel({
  id: "script",
  characters: [person("林夏")],
  episodes: [episode("来信", 1, [scene])],
});
/**
 * The former scene under a new id, as some servers store it. Its spoken lines stay the same, and
 * by them undone recognises it.
 */
const writtenAnew = { id: "anew", description: "雪夜。林夏推开门。" };
const tell = (description: string, script = before) => changePart(script, "scene", { description });
const withPerson = (script: ScriptModel, id: string) =>
  script.copyWith({ characters: [...script.characters, person(id)] });
/**
 * Shares no character or episode with `before`, so undoing it has to remove all of these and bring
 * back the former ones.
 */
const outline = before.copyWith({
  characters: [person("老魏")],
  episodes: [episode("码头", 1), episode("灯塔", 2)],
});

// A row holds its name, the script after the change, the script as it is now, and the wanted
// result.
it.each<[string, ScriptModel, ScriptModel, ScriptModel]>([
  [
    "a changed line, though the next one was edited",
    tell("雪夜。林夏推开门。"),
    tell("雪夜。林夏关上门。"),
    tell("雨夜。林夏关上门。"),
  ],
  [
    "a new line, but not one written before it",
    tell("雨夜。林夏推开门。灯灭了。"),
    tell("雨夜。林夏推开门。有人。灯灭了。"),
    tell("雨夜。林夏推开门。有人。"),
  ],
  ["a line that was edited again", tell("雪夜。"), tell("雾夜。"), before],
  [
    "a new outline with what was changed in it",
    outline,
    changePart(withPerson(outline, "阿满"), "码头", { title: "旧码头" }),
    before,
  ],
  [
    "a new character who was renamed",
    withPerson(before, "老魏"),
    changePart(withPerson(before, "老魏"), "老魏", { name: "魏叔" }),
    before,
  ],
  [
    "another name, but not from the lines of somebody who had it before",
    renameCharacter(before, "林夏", "苏晴"),
    tell("雪夜。", renameCharacter(before, "林夏", "苏晴")),
    tell("雪夜。"),
  ],
  [
    "a rewritten scene, but not what another device has written into the former one",
    changePart(before, "来信", { scenes: [rewritten] }),
    changePart(before, "来信", {
      scenes: [rewritten, scene.copyWith({ sceneNumber: 2, description: "雪夜。林夏推开门。" })],
    }),
    tell("雪夜。林夏推开门。"),
  ],
  [
    "a rewritten scene, but not what another device has written into the former one under a new id",
    changePart(before, "来信", { scenes: [rewritten] }),
    changePart(before, "来信", { scenes: [rewritten, scene.copyWith(writtenAnew)] }),
    changePart(before, "scene", writtenAnew),
  ],
  [
    "nothing of an episode that was deleted meanwhile",
    tell("雪夜。"),
    removeParts(before, new Set(["来信"])),
    removeParts(before, new Set(["来信"])),
  ],
])("takes back %s", (_, after, now, wanted) => {
  // In each row the change begins with `before`. Only the undone script is checked, not `again`.
  const { result } = undone([{ before, after }], now);
  expect(isSame(result.toMap(), wanted.toMap())).toBe(true);
});
