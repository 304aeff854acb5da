/*
 * Checks the sentences that tell a person what has changed between two scripts. Each case derives
 * a second script from one small story and compares the whole list of sentences, so an extra or
 * repeated change fails as well. The last two tests look at how long quotes are cut and at what
 * counts as new.
 */
import { expect, it } from "vitest";
import { CharacterModel } from "../../../api/scripts/CharacterModel";
import { DialogueModel } from "../../../api/scripts/DialogueModel";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { SceneModel } from "../../../api/scripts/SceneModel";
import { ScriptModel } from "../../../api/scripts/ScriptModel";
import { RecordReader } from "../../../kernel/RecordReader";
import { changePart, removeParts } from "../../../scripts/changePart";
import { changesBetween, newIn } from "./changesBetween";

const line = (id: string, characterName: string, content: string) =>
  new DialogueModel({ id, characterName, content });
/**
 * Ids build on each other: episode "a" has the scenes "a1" and "a2", and "a1" the lines "a1a" and
 * "a1b". The description has two sentences, so that one can go while the other stays.
 */
const scene = (id: string, sceneNumber: number) =>
  new SceneModel({
    id,
    sceneNumber,
    location: "码头",
    description: "许知远撑着伞。雨停了。",
    dialogues: [line(`${id}a`, "许知远", "你来了。"), line(`${id}b`, "林夏", "嗯。")],
  });
const episode = (id: string, episodeNumber: number, title: string) =>
  new EpisodeModel({ id, episodeNumber, title, scenes: [scene(`${id}1`, 1), scene(`${id}2`, 2)] });
const script = new ScriptModel({
  id: "script",
  title: "旧信",
  characters: [new CharacterModel({ id: "xu", name: "许知远" })],
  episodes: [episode("a", 1, "雨夜"), episode("b", 2, "旧信")],
});

const change = (id: string, changes: object) => changePart(script, id, changes);
const added = [...scene("b1", 1).dialogues, line("new", "林夏", "走。")];
/**
 * Replaces the name everywhere in the stored form. That makes 9 places: once in the cast, and in
 * each of the four scenes once in the description and once as a speaker.
 */
const renamed = ScriptModel.fromMap(
  new RecordReader(JSON.parse(JSON.stringify(script.toMap()).replaceAll("许知远", "林晓雨"))),
);

// The last row has 17 changes: a character less, and in each of four scenes the place, the time
// and two sentences, of which one is replaced and one removed. That is over the limit of 8, so
// each scene gets a count, while the single change to the cast keeps its own words.
it.each<[string, ScriptModel, string[]]>([
  ["another title", change("b", { title: "天台" }), ["第2集标题：《旧信》→《天台》"]],
  ["another name", renamed, ["许知远 → 林晓雨（9 处）"]],
  [
    "another name, of which the former one is left in the introduction",
    change("xu", { name: "许叔", description: "许知远。" }),
    ["许知远 → 许叔（1 处）", "许叔的介绍：加了“许知远。”"],
  ],
  ["a line more", change("b1", { dialogues: added }), ["第2集第1场：加了林夏的一句台词“走。”"]],
  [
    "another order",
    change("a", { scenes: [scene("a2", 1), scene("a1", 2)] }),
    ["第1集：场景换了顺序"],
  ],
  ["a scene less", removeParts(script, new Set(["b2"])), ["删掉了第2集第2场"]],
  [
    "another place and a sentence less",
    change("a1", { location: "医院", description: "许知远撑着伞。" }),
    ["第1集第1场地点：码头→医院", "第1集第1场：删掉了“雨停了。”"],
  ],
  ["the same words in other parts", change("a", { scenes: [scene("x", 1), scene("y", 2)] }), []],
  [
    "more than can be told one by one",
    ["a1", "a2", "b1", "b2"].reduce(
      (rest, id) =>
        changePart(rest, id, { location: "车站", timeOfDay: "夜", description: "雪。" }),
      removeParts(script, new Set(["xu"])),
    ),
    [
      "删掉了角色许知远",
      ...["第1集第1场", "第1集第2场", "第2集第1场", "第2集第2场"].map(
        (place) => `${place}：改了 4 处`,
      ),
    ],
  ],
])("names %s", (_, now, changes) => expect(changesBetween(script, now)).toEqual(changes));

/**
 * Ends with a closing quote of its own, which the cut must keep apart from the one added around
 * the sentence.
 */
const sentence = (sea: number, word: string) => `${"海".repeat(sea)}是谁的${word}？”`;

it("shows a word that changes late in a long sentence, which ends with a quote", () => {
  const [before, now] = ["声音", "口哨"].map((word) =>
    change("b1", { description: `${sentence(60, word)}雨停了。` }),
  ) as [ScriptModel, ScriptModel];
  // The sentence has 67 characters and a quote shows 40, so 27 of the 60 同 characters go and 33
  // stay.
  expect(changesBetween(before, now)).toEqual([
    `第2集第1场：“…${sentence(33, "声音")}”→“…${sentence(33, "口哨")}”`,
  ]);
});

it("finds only what a script has more than another, in whatever order", () => {
  // The edit swaps these two sentences and adds a third. Moved sentences aren't new, nor is the
  // removed scene, so the renaming and "有人。" remain.
  const former = changePart(script, "a1", { description: "雨停了。灯灭了。" });
  const edited = changePart(former, "a1", { description: "灯灭了。雨停了。有人。" });
  const named = changePart(removeParts(edited, new Set(["b2"])), "xu", { name: "许叔" });
  expect(newIn(named, former)).toEqual([
    expect.stringMatching(/ → 许叔（/),
    "第1集第1场：加了“有人。”",
  ]);
});
