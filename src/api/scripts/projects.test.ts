/*
 * Runs the calls for projects, together with `saveScript`, against a test server: saving, reading,
 * listing, painting a cover and deleting. `save` stores a new script, and later saves pass on what
 * `getFullProject` gave, which is how outdated changes are noticed. The last tests replace single
 * answers of `fetch` instead, to see how unusual ones are read.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { decided } from "../testDecision";
import { useTestServer } from "../testServer";
import { CharacterModel } from "./CharacterModel";
import { ChatMessageModel } from "./ChatMessageModel";
import { DialogueModel } from "./DialogueModel";
import { EpisodeModel } from "./EpisodeModel";
import {
  deleteProject,
  generateProjectCover,
  getFullProject,
  getProjects,
  unsavedScript,
} from "./projects";
import { saveScript } from "./saveScript";
import { SceneModel } from "./SceneModel";
import { ScriptModel } from "./ScriptModel";
import { ShotModel } from "./ShotModel";

const server = useTestServer({ samples: "people" });
// One test changes to another user, so each test signs in anew.
beforeEach(() => server.signIn());

const newId = () => crypto.randomUUID();

/**
 * `unsavedScript` takes the place that an answer of `getFullProject` has in later saves. Returns
 * the script as it was sent, not as the server has it.
 */
async function save(fields: Partial<ScriptModel>): Promise<ScriptModel> {
  const script = new ScriptModel({ id: newId(), ...fields });
  await saveScript(script, unsavedScript(script.id), newId());
  return script;
}

/**
 * Makes new ids on each call, so that the scripts of different tests share no parts.
 */
function wholeScript() {
  const line = new DialogueModel({ id: newId(), characterName: "林夏", content: "谁？" });
  const shot = new ShotModel({ shotNumber: 1, shotType: "特写", duration: 3 });
  const scene = { sceneNumber: 1, location: "旧宅", dialogues: [line], shots: [shot] };
  const episode = { episodeNumber: 1, title: "来信", description: "一封信" };
  return {
    title: "雨夜",
    genre: "悬疑",
    characters: [new CharacterModel({ id: newId(), name: "林夏", tags: ["冷静"], faceId: "f1" })],
    episodes: [
      new EpisodeModel({
        id: newId(),
        ...episode,
        scenes: [new SceneModel({ id: newId(), ...scene })],
      }),
      new EpisodeModel({ id: newId(), episodeNumber: 2 }),
    ],
    dialogHistory: [new ChatMessageModel({ id: newId(), content: "写一个雨夜", isUser: true })],
  };
}

/** A cover takes a while, and much longer on a busy machine. */
const PAINTING_MS = 120_000;

it(
  "keeps a script and gives it back whole",
  async () => {
    const { id, characters, episodes, dialogHistory } = await save(wholeScript());
    // `save` returned the script before it had a cover. The address must turn up both in the list
    // and in the script that is read again.
    const coverImageUrl = await generateProjectCover(id, "movie poster", decided());

    // The second episode has no scenes, hence two episodes but one scene.
    const size = { characterCount: 1, episodeCount: 2, sceneCount: 1 };
    const [listed] = (await getProjects()).items;
    expect(listed).toMatchObject({ id, coverImageUrl, status: "in_progress", ...size });

    const { script } = await getFullProject(id);
    expect(script).toMatchObject({ title: "雨夜", genre: "悬疑", coverImageUrl, dialogHistory });
    expect(script.characters[0]).toMatchObject({
      id: characters[0]!.id,
      tags: ["冷静"],
      faceId: "f1",
    });
    const { scenes } = script.episodes[0]!;
    const [scene] = episodes[0]!.scenes;
    // `toMatchObject` wants arrays of the same length, so an extra scene, line or shot would fail
    // here, while further fields of the scene or the shot are ignored.
    expect(scenes).toMatchObject([
      {
        id: scene!.id,
        location: "旧宅",
        dialogues: scene!.dialogues,
        shots: [{ shotType: "特写" }],
      },
    ]);
  },
  PAINTING_MS,
);

it("lists the last changed first, until they are deleted", async () => {
  const older = await save({ title: "一" });
  const newer = await save({ title: "二" });
  // Without this gap, the change to "三" could get the same time as the save of "二", and the order
  // would prove nothing.
  server.pass(1000);
  // Changes the script that was saved first, so it has to move ahead of the newer one. The save
  // starts from the project as the server has it now.
  await saveScript(older.copyWith({ title: "三" }), await getFullProject(older.id), newId());
  expect((await getProjects()).items.slice(0, 2)).toMatchObject([
    { title: "三" },
    { id: newer.id },
  ]);

  await deleteProject(older.id, decided());
  expect((await getProjects()).items[0]?.id).toBe(newer.id);
  await expect(getFullProject(older.id)).rejects.toThrow("剧本不存在");
});

it("refuses changes to an outdated revision", async () => {
  const script = await save({ title: "雨夜" });
  // Both saves below start from this same state. The first makes it outdated, so the second is
  // refused with 409, the status for a conflict, and "雪夜" stays.
  const known = await getFullProject(script.id);
  await saveScript(script.copyWith({ title: "雪夜" }), known, newId());
  const late = saveScript(script.copyWith({ title: "雾夜" }), known, newId());
  await expect(late).rejects.toMatchObject({ status: 409 });
  expect((await getFullProject(script.id)).script.title).toBe("雪夜");
});

it("shows and gives nothing of a script to others", async () => {
  const script = await save(wholeScript());
  const known = await getFullProject(script.id);
  // From here on another user is signed in, while `script` and `known` are still the owner's. Even
  // with the current revision, the answer is 404, as for a script that doesn't exist.
  await server.signIn(1);
  const tries = [
    getFullProject(script.id),
    saveScript(script.copyWith({ title: "我的" }), known, newId()),
  ];
  for (const attempt of tries) await expect(attempt).rejects.toMatchObject({ status: 404 });
  // Here the refusal is a result, not an error as in the calls above.
  expect(await deleteProject(script.id, decided())).toBe(false);
  // Others can't save parts of this script as their own.
  await expect(save({ episodes: script.episodes })).rejects.toMatchObject({ status: 400 });
});

/**
 * Serves one call of `fetch`; the next goes to the real one unless another answer is set. For
 * `undefined`, `JSON.stringify` returns undefined as well, so the body is empty.
 */
const answerOnce = (answer: unknown) =>
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(new Response(JSON.stringify(answer)));

// These answers come with the status 200, so the calls must look at the content. In the last one,
// even a project and a list of episodes aren't enough, as the project is empty.
it.each([undefined, {}, { success: true, data: null }, { data: { project: {}, episodes: [] } }])(
  "takes %j neither for a blank script nor for an empty list",
  async (answer) => {
    for (const call of [() => getFullProject("p"), getProjects]) {
      // Inside the loop, since each call uses up its answer.
      answerOnce(answer);
      await expect(call()).rejects.toThrow();
    }
  },
);

it("tells apart characters without an id, and lines and messages that share one", async () => {
  const lines = [1, 2].map((id) => ({ id: "1718", character: "林夏", line: `第${id}句` }));
  const messages = [
    { id: "1718", content: "写" },
    { id: "1718", content: "好" },
  ];
  // The id "1718" occurs four times and "1718-2" once, so simply adding a number to a repeated id
  // could clash with one that is already there.
  const scenes = [
    { id: "s1", dialogues: lines },
    // As after a save, when a scene is copied.
    { id: "s2", dialogues: [{ id: "1718-2", line: "第3句" }, ...lines] },
  ];
  const answer = {
    project: { id: "p", dialog_history: { messages } },
    characters: [{ name: "林夏" }, { id: "", name: "陈默" }, { id: "c3", name: "周念" }],
    episodes: [{ id: "e1", scenes }],
  };
  // Reads equal answers twice. The ids that are filled in must come out the same both times, so
  // they can't be random. It doesn't matter which call gets which answer.
  const [first, second] = await Promise.all(
    [1, 2].map(() => {
      answerOnce({ data: answer });
      return getFullProject("p");
    }),
  );
  expect(second).toEqual(first);
  const { characters, episodes, dialogHistory } = first!.script;
  // A character without an id goes by its name, whether the id is missing or empty. "周念" keeps the
  // id "c3".
  expect(characters.map(({ id }) => id)).toEqual(["林夏", "陈默", "c3"]);
  const spoken = episodes[0]!.scenes.flatMap(({ dialogues }) => dialogues);
  // Two lines in "s1" and three in "s2" make five, across both scenes.
  expect(new Set(spoken.map(({ id }) => id)).size).toBe(5);
  expect(new Set(dialogHistory.map(({ id }) => id)).size).toBe(2);
});
