/*
 * Checks how a script and its parts are read from plain maps and written back. All tests but the
 * last go through `read`, so the parts are read the way they are within a whole script. No server
 * or storage takes part.
 */
import { expect, it } from "vitest";
import { RecordReader } from "../../kernel/RecordReader";
import { CharacterModel } from "./CharacterModel";
import { ChatMessageModel } from "./ChatMessageModel";
import { DialogueModel } from "./DialogueModel";
import { EpisodeModel } from "./EpisodeModel";
import { SceneModel } from "./SceneModel";
import { ScriptModel } from "./ScriptModel";
import { ShotModel } from "./ShotModel";

const read = (map: object) => ScriptModel.fromMap(new RecordReader(map));

it("comes out of a box as it went in", () => {
  // Differs from the default of 1970, so that a lost time shows up.
  const time = new Date(1_700_000_000_000);
  const scene = new SceneModel({
    id: "s1",
    sceneNumber: 1,
    createdAt: time,
    dialogues: [new DialogueModel({ id: "d1", characterName: "林夏", content: "走吧。" })],
    shots: [
      new ShotModel({ shotNumber: 1, generatedImages: ["/a.svg"], selectedImageUrl: "/a.svg" }),
    ],
  });
  // The character's traits don't match its tags by position, so it comes back equal only if the
  // traits survive beside the tags.
  const script = new ScriptModel({
    id: "p1",
    description: "梗概",
    characters: [
      new CharacterModel({ id: "c1", tags: ["孤儿"], traits: ["", "孤儿", ""], faceId: "f1" }),
    ],
    episodes: [new EpisodeModel({ id: "e1", scenes: [scene], updatedAt: time })],
    lastCached: time,
    dialogHistory: [new ChatMessageModel({ id: "m1", timestamp: time, messageType: "completion" })],
    coverImageUrl: "/cover.svg",
    settings: { source: "market" },
  });

  // JSON drops fields that are undefined, and `toEqual` doesn't mind their absence.
  expect(read(JSON.parse(JSON.stringify(script.toMap())))).toEqual(script);
});

it("reads the field names of the assistant and the server as well as its own", () => {
  const line = { character: "林夏", line: "谁在那里？" };
  // Both spellings of the scene number are there with different values, to fix which one wins. The
  // second line of the dialogue is a bare string.
  const scenes = [
    { scene_number: 3, sceneNumber: 5, time: "夜", action: "灯灭了。", dialogue: [line, "……"] },
  ];
  const [episode] = read({ episodes: [{ episode_number: "2", summary: "雨夜", scenes }] }).episodes;
  expect(episode).toMatchObject({ episodeNumber: 2, description: "雨夜" });
  expect(episode?.scenes[0]).toMatchObject({
    sceneNumber: 3,
    timeOfDay: "夜",
    description: "灯灭了。",
    stageDirection: "灯灭了。",
    dialogues: [{ characterName: "林夏", content: "谁在那里？" }, { content: "……" }],
  });
  // Neither the scene nor its lines have an id, so the new ids are partly random. The test can
  // just check that they differ.
  const ids = episode?.scenes[0]?.dialogues.map(({ id }) => id);
  expect(new Set(ids).size).toBe(2);
});

it("leaves out what is no record, and keeps characters with odd ids", () => {
  const { characters } = read({ characters: [{ id: 7, name: "林夏" }, null, "陈默", { id: "8" }] });
  // The number 7 becomes text. A bare string is dropped here, whereas in a dialogue it would
  // become a line.
  expect(characters.map(({ id }) => id)).toEqual(["7", "8"]);
});

// In the first row the tags are made from the traits, without the empty one: ["孤儿", "短发"]. Read by
// position, they would turn "孤儿" into the personality. The last row has no traits, so there the
// tags do count by position.
it.each([
  [{ personality: "", background: "孤儿", appearance: "短发" }, ["", "孤儿", "短发"]],
  [{ personality: "", background: "孤儿", tags: ["孤儿"] }, ["", "孤儿", ""]],
  [{ tags: ["冷静", "孤儿"] }, ["冷静", "孤儿", ""]],
])("keeps a character's traits apart in %j", (map, traits) => {
  const [character] = read({ characters: [map] }).characters;
  const { personality, background, appearance } = character!;
  expect([personality, background, appearance]).toEqual(traits);
});

it("gives a character new traits with new tags", () => {
  const traits = { personality: "", background: "孤儿", appearance: "" };
  const character = CharacterModel.fromMap(new RecordReader(traits));
  // A new name leaves the traits alone. New tags push them out, so "冷静" at index 0 becomes the
  // personality and nothing is left for the background.
  expect(character.copyWith({ name: "林夏" }).background).toBe("孤儿");
  expect(character.copyWith({ tags: ["冷静"] })).toMatchObject({
    personality: "冷静",
    background: "",
  });
});
