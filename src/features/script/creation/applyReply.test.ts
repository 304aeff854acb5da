/*
 * Checks how an assistant's reply is merged into an existing script: a whole outline, the scenes
 * of one episode, free changes, and whether an outline says anything new. The cases share one
 * script with two episodes, of which the first has two scenes and the second none. Untouched
 * episodes are compared with `toBe`, so the merge must hand back the same objects and not equal
 * copies.
 */
import { expect, it } from "vitest";
import { CharacterModel } from "../../../api/scripts/CharacterModel";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { SceneModel } from "../../../api/scripts/SceneModel";
import { ScriptModel } from "../../../api/scripts/ScriptModel";
import { applyChanges, applyOutline, applyScenes, tellsTheSame } from "./applyReply";
import { findPart } from "../../../scripts/changePart";

const kitchen = new SceneModel({ id: "s1", sceneNumber: 1, location: "厨房" });
const roof = new SceneModel({ id: "s2", sceneNumber: 2, location: "天台" });
const script = new ScriptModel({
  id: "p",
  title: "晴天",
  characters: [new CharacterModel({ id: "c1", name: "林小夏" })],
  episodes: [
    new EpisodeModel({ id: "e1", episodeNumber: 1, title: "初见", scenes: [kitchen, roof] }),
    new EpisodeModel({ id: "e2", episodeNumber: 2, title: "重逢" }),
  ],
});
const [first, second] = script.episodes as [EpisodeModel, EpisodeModel];

it("gives ids to characters without one, and keeps what the new outline leaves out", () => {
  // The middle character comes without an id and must get one of at least 36 characters, the
  // length of a UUID, while the ids that were given stay. The outline has no episodes, so the
  // script's own remain.
  const characters = ["c1", "", "c3"].map((id) => new CharacterModel({ id }));
  const applied = applyOutline(script, new ScriptModel({ title: "雨天", characters }));
  expect(applied).toMatchObject({ id: "p", title: "雨天", episodes: script.episodes });
  expect(applied.characters.map(({ id }) => id)).toEqual([
    "c1",
    expect.stringMatching(/.{36}/),
    "c3",
  ]);
});

it("gives scenes to the episode that was asked for, and to no other", () => {
  const scenes = [new SceneModel({ location: "车站" })];
  const applied = applyScenes(script, second, new EpisodeModel({ scenes }));
  expect(applied.episodes[0]).toBe(first);
  expect(applied.episodes[1]?.scenes[0]?.location).toBe("车站");

  // The answer above names no episode and is accepted. This one says 1 while episode 2 was asked
  // for, so it must be refused.
  const other = new EpisodeModel({ episodeNumber: 1, scenes });
  expect(() => applyScenes(script, second, other)).toThrow("未收到");
});

it("applies the assistant's changes and leaves everything else", () => {
  // No scene of the script has this id, so the scene counts as new and has to get another id.
  const madeUp = new SceneModel({ id: "of somebody else", location: "码头" });
  const answer = new ScriptModel({
    genre: "喜剧",
    characters: [
      new CharacterModel({ id: "c1", name: "苏晴" }),
      new CharacterModel({ id: "made up", name: "苏小北" }),
    ],
    episodes: [
      first.copyWith({
        title: "初遇",
        scenes: [kitchen, roof.copyWith({ location: "屋顶" }), madeUp],
      }),
    ],
  });

  const applied = applyChanges(script, answer);
  expect(applied).toMatchObject({ title: "晴天", genre: "喜剧" });
  expect(applied.characters.map(({ name }) => name)).toEqual(["苏晴", "苏小北"]);
  expect(findPart(applied, "c1")).toMatchObject({ name: "苏晴" });
  expect(applied.episodes[0]).toMatchObject({ title: "初遇" });
  const { scenes } = applied.episodes[0]!;
  expect(scenes.map(({ location }) => location)).toEqual(["厨房", "屋顶", "码头"]);
  expect(scenes[2]!.id).not.toBe(madeUp.id);
  // The answer doesn't mention the second episode, which therefore stays the very same object.
  expect(applied.episodes[1]).toBe(second);
});

it("recognises an outline that says nothing new, even if the script has scenes by now", () => {
  // Applying an outline without ids makes new ones, so the comparison has to ignore ids as well as
  // the missing scenes.
  const bare = script.episodes.map((episode) => episode.copyWith({ id: "", scenes: [] }));
  const outline = script.copyWith({ id: "", episodes: bare });
  expect(tellsTheSame(outline, script)).toBe(true);
  const episodes = bare.with(1, bare[1]!.copyWith({ description: "雨停了。" }));
  expect(tellsTheSame(outline.copyWith({ episodes }), script)).toBe(false);
});
