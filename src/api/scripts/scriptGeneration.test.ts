/*
 * Tests the writing of outlines, episodes, shots and changes in two ways. The first tests talk to
 * a test server and often load the script again, to tell what the server keeps from what it merely
 * answers. The later ones replace a single answer of fetch, to try replies with gaps, odd types or
 * refusals. A fresh sign-in comes before each test.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { useTestServer } from "../testServer";
import { getFullProject } from "./projects";
import { EpisodeModel } from "./EpisodeModel";
import { saveScript } from "./saveScript";
import {
  generateEpisodeScript,
  generateOutline,
  generateSceneShots,
  modifyScript,
} from "./scriptGeneration";
import { SceneModel } from "./SceneModel";
import { ScriptModel } from "./ScriptModel";
import { ShotModel } from "./ShotModel";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn());

const idsOf = (list: readonly { id: string }[]) => list.map(({ id }) => id);

it("writes an outline whose characters and episodes the server keeps", async () => {
  const { outline: script } = await generateOutline(
    "写一部3集的校园短剧《晴天》，女主叫林小夏，男主叫陈默",
  );
  expect(script).toMatchObject({ title: "晴天", genre: "青春" });
  expect(script.episodes).toHaveLength(3);
  expect(script.characters.map(({ name }) => name).slice(0, 2)).toEqual(["林小夏", "陈默"]);

  const { script: kept } = await getFullProject(script.id);
  expect(idsOf(kept.characters)).toEqual(idsOf(script.characters));
  expect(idsOf(kept.episodes)).toEqual(idsOf(script.episodes));
});

it("says so when it writes fewer episodes than wished", async () => {
  // The wish for 60 episodes is cut to 24, which the notice must mention. Asking for exactly 24
  // brings no notice.
  const { outline, notice } = await generateOutline("写一部60集的悬疑短剧");
  expect(outline.episodes).toHaveLength(24);
  expect(notice).toContain("24 集");
  expect(await generateOutline("写一部24集的悬疑短剧")).toMatchObject({ notice: undefined });
});

it("leaves a script as it is until the person's app saves it", async () => {
  const { outline: first } = await generateOutline("4集悬疑");
  // The second outline is written for the same project, yet the stored script must keep the four
  // episodes of the first. The scenes written next must not be stored either.
  const { outline: second } = await generateOutline("3集喜剧", first.id);
  expect(second.id).toBe(first.id);
  expect(second.episodes).toHaveLength(3);
  await generateEpisodeScript(first.episodes[0]!.id, first);
  const { script } = await getFullProject(first.id);
  expect(idsOf(script.episodes)).toEqual(idsOf(first.episodes));
  expect(script.episodes[0]!.scenes).toEqual([]);
});

it("writes scenes and shots, with the names that the person chose since", async () => {
  const { outline } = await generateOutline("4集爱情");
  const [hero, ...others] = outline.characters;
  // The new name is known only here and not saved yet, so it can reach the dialogues only through
  // the outline sent with the request.
  const script = outline.copyWith({ characters: [hero!.copyWith({ name: "王二" }), ...others] });

  const [episode, ...rest] = script.episodes;
  const { scenes } = (await generateEpisodeScript(episode!.id, script)).episode;
  const scene = scenes[0]!;
  expect(scene.dialogues.some(({ characterName }) => characterName === "王二")).toBe(true);

  const written = script.copyWith({ episodes: [episode!.copyWith({ scenes }), ...rest] });
  // Has to come before the shots are asked for: that request names only the scene's id, so the
  // server must already have the scene.
  await saveScript(written, await getFullProject(script.id), "key-1");
  const shots = await generateSceneShots(scene.id);
  // The test server plans one shot for each line of dialogue and two more, so three lines give
  // five shots.
  expect(shots).toHaveLength(scene.dialogues.length + 2);
  const { script: kept } = await getFullProject(script.id);
  expect(kept.episodes[0]?.scenes[0]).toMatchObject({ id: scene.id, shots });
});

it("writes episodes that the person thought up", async () => {
  const { outline: script } = await generateOutline("4集爱情");
  const episode = new EpisodeModel({
    id: crypto.randomUUID(),
    title: "寻猫记",
    description: "全城都在找一只橘猫。",
  });
  const longer = script.copyWith({ episodes: [...script.episodes, episode] });
  // The outline sent for writing has no episode descriptions. The text expected in the first scene
  // can therefore reach the server only through this save.
  await saveScript(longer, await getFullProject(script.id), "key-2");
  const { scenes } = (await generateEpisodeScript(episode.id, longer)).episode;
  expect(scenes[0]?.description).toBe("全城都在找一只橘猫。");
});

it("rewrites a script as told, and gives what changed", async () => {
  const { outline } = await generateOutline("3集爱情，女主叫林小夏");
  const { episode } = await generateEpisodeScript(outline.episodes[0]!.id, outline);
  const script = outline.copyWith({ episodes: [episode, ...outline.episodes.slice(1)] });

  const { script: renamed } = await modifyScript(script, "把林小夏改名为苏晴");
  expect(JSON.stringify(renamed)).not.toContain("林小夏");
  expect(renamed.episodes[0]).toMatchObject({ id: episode.id, episodeNumber: 1 });
  expect(renamed.characters[0]?.name).toBe("苏晴");

  // Starts from the script before the renaming, as modifyScript returns a new script. The answer
  // holds one of three episodes, with its former scenes and one more.
  const { episodes } = (await modifyScript(script, "给第1集加一场更搞笑的戏")).script;
  expect(episodes).toHaveLength(1);
  expect(episodes[0]?.scenes).toHaveLength(episode.scenes.length + 1);
});

it("rewrites a script however much has been filmed for it", async () => {
  const { outline } = await generateOutline("3集爱情，女主叫林小夏");
  const { episode } = await generateEpisodeScript(outline.episodes[0]!.id, outline);
  // Two characters repeated 400,000 times take 2.4 MB as UTF-8, and each scene of the episode gets
  // such a shot.
  const shots = [new ShotModel({ imagePrompt: "灯塔".repeat(400_000) })];
  const filmed = episode.copyWith({
    scenes: episode.scenes.map((scene) => scene.copyWith({ shots })),
  });
  const script = outline.copyWith({ episodes: [filmed, ...outline.episodes.slice(1)] });
  const { characters } = (await modifyScript(script, "把林小夏改名为苏晴")).script;
  expect(characters[0]?.name).toBe("苏晴");
});

/**
 * Replaces only the next call of fetch. Calls after that reach the test server again, so the
 * function under test must make its request right after this.
 */
const answerOnce = (reply: object, status = 200) =>
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(Response.json(reply, { status }));

// Ids are matched by place, so a gap stays a gap: the third character gets "c3" although the
// second has none. An empty, null or absent id ends up as an empty text. The number "2" given as
// text is kept, while the episodes around it get 1 and 3 from their places.
it("gives each part of an outline its own id, and its place as a missing number", async () => {
  answerOnce({
    success: true,
    outline: {
      characters: [{ name: "林夏" }, { name: "陈默" }, { name: "周念" }],
      episodes: [{ title: "来信" }, { title: "回信", episode_number: "2" }, { title: "重逢" }],
    },
    created_entities: { character_ids: ["c1", "", "c3"], episode_ids: [null, "e2"] },
  });
  const { characters, episodes } = (await generateOutline("悬疑")).outline;
  expect(idsOf(characters)).toEqual(["c1", "", "c3"]);
  expect(idsOf(episodes)).toEqual(["", "e2", ""]);
  expect(episodes.map(({ episodeNumber }) => episodeNumber)).toEqual([1, 2, 3]);
});

it("takes only lists for the characters and episodes of an outline", async () => {
  answerOnce({ success: true, outline: { title: "雨夜", characters: {}, episodes: {} } });
  const { outline } = await generateOutline("悬疑");
  expect(outline).toMatchObject({ title: "雨夜", characters: [], episodes: [] });
});

// The former episodes are e1 and e2. A number decides before a title does. The place counts only
// if at least as many episodes come back as were sent: two unknown titles become e1 and e2, but a
// single one matches nothing and gets no id.
it.each([
  ["its number as a text", [{ episode_number: "2", title: "新" }], ["e2"]],
  ["its title only", [{ title: "回信" }], ["e2"]],
  ["nothing but its place", [{ title: "一" }, { title: "二" }], ["e1", "e2"]],
  ["nothing known", [{ title: "新" }], [""]],
])("finds a rewritten episode that has %s, and keeps its scenes", async (_, answered, ids) => {
  const scenes = [new SceneModel({ id: "s", location: "码头" })];
  const episodes = ["来信", "回信"].map(
    (title, index) =>
      new EpisodeModel({ id: `e${index + 1}`, episodeNumber: index + 1, title, scenes }),
  );
  answerOnce({ success: true, modified_script: { episodes: answered } });
  const changed = (await modifyScript(new ScriptModel({ episodes }), "改")).script.episodes;
  expect(idsOf(changed)).toEqual(ids);
  // The answers name no scenes, so a recognised episode keeps its one former scene and an unknown
  // one has none.
  for (const episode of changed) expect(episode.scenes).toHaveLength(episode.id ? 1 : 0);
});

// A reason in Chinese is shown as it is, while an English one is replaced by words that fit the
// status. Success with an empty list of shots also counts as a failure.
it.each([
  [{ detail: "Forbidden" }, 403, "权限不足"],
  [{ detail: "Not Found" }, 404, "接口不存在"],
  [{ detail: "场景不存在" }, 404, "场景不存在"],
  [{ success: true, shots: [] }, 200, "响应格式错误"],
])("explains why %o brings no shots", async (reply, status, text) => {
  answerOnce(reply, status);
  await expect(generateSceneShots("s")).rejects.toThrow(text);
});

it("says so when nothing could be written", async () => {
  await expect(generateOutline("演示失败")).rejects.toThrow("剧本生成失败，请换个说法再试");
});
