/*
 * Checks that lines follow their speakers when two versions of a script are merged and a character
 * was renamed in one or both. Lines hold a speaker's name, not an id, so a merge of the bare names
 * could leave a line with a name that nobody has now.
 */
import { expect, it } from "vitest";
import { CharacterModel } from "../api/scripts/CharacterModel";
import { DialogueModel } from "../api/scripts/DialogueModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { SceneModel } from "../api/scripts/SceneModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { renameCharacter } from "./castNames";
import { changePart } from "./changePart";
import { mergeScripts } from "./mergeScripts";

const sceneWith = (id: string, ...speakers: string[]) =>
  new SceneModel({
    id,
    dialogues: speakers.map(
      (characterName, index) => new DialogueModel({ id: `${id} ${index}`, characterName }),
    ),
  });

/**
 * "路人" isn't in the cast, so this name has to come through each merge unchanged.
 */
const first = sceneWith("first", "林夏", "路人");
const script = new ScriptModel({
  id: "script",
  characters: [
    new CharacterModel({ id: "lin", name: "林夏" }),
    new CharacterModel({ id: "zhou", name: "周屿" }),
  ],
  episodes: [new EpisodeModel({ id: "episode", scenes: [first] })],
});
const renamed = renameCharacter(script, "lin", "苏晴");
/**
 * The new scene still uses "林夏", because this version knows nothing of the renaming.
 */
const grown = changePart(script, "episode", {
  scenes: [first, sceneWith("second", "周屿", "林夏")],
});

it.each([
  ["mine", renamed, grown],
  ["theirs", grown, renamed],
])("uses a character's new name in a new scene, though only %s was renamed", (_, mine, theirs) => {
  const { scenes } = mergeScripts(script, mine, theirs).episodes[0]!;
  expect(
    scenes.map(({ dialogues }) => dialogues.map(({ characterName }) => characterName)),
  ).toEqual([
    ["苏晴", "路人"],
    ["周屿", "苏晴"],
  ]);
});

it("leaves each line to its speaker if another phone has given the speaker somebody's former name", () => {
  // "周屿" is Zhou's name in `script` but Lin's here. The line is still Lin's, and as both sides
  // renamed Lin, `mine` wins with "苏晴".
  const theirs = renameCharacter(renameCharacter(script, "zhou", "程野"), "lin", "周屿");
  const [scene] = mergeScripts(script, renamed, theirs).episodes[0]!.scenes;
  expect(scene!.dialogues).toMatchObject([{ characterName: "苏晴" }, { characterName: "路人" }]);
});
