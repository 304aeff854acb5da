import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Projects } from "../../../../server/scripts/Projects";
import { createScript, fetchScripts } from "../../../api/scriptMarket";
import { updateEpisode } from "../../../api/scripts/projectRecords";
import { deleteProject, getEveryProject, getFullProject } from "../../../api/scripts/projects";
import { generateEpisodeScript, generateOutline } from "../../../api/scripts/scriptGeneration";
import { serverIdOf } from "../../../api/scripts/ScriptLinks";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { ShotModel } from "../../../api/scripts/ShotModel";
import { decided } from "../../../api/testDecision";
import { useTestServer } from "../../../api/testServer";
import { pages } from "../../../kernel/PageStack";
import { askToReplace } from "../../../scripts/askToReplace";
import { allParts, changePart } from "../../../scripts/changePart";
import { openScript } from "../../../scripts/openScript";
import { noteOffer } from "../../../scripts/scriptOffers";
import { lookAt } from "../../../scripts/testViewer";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { askToDelete } from "./askToDelete";
import { saveAndTell } from "./saveAndTell";
import { ScriptAssistant } from "./ScriptAssistant";
import { ScriptEditor } from "./ScriptEditor";
import { say } from "./testSay";

const server = useTestServer({ samples: "people", hasOwnCalls: false });
vi.mock("../../../scripts/askToReplace", () => ({ askToReplace: vi.fn() }));
beforeEach(async () => {
  vi.mocked(askToReplace).mockResolvedValue(true);
  await server.signIn();
});
afterEach(() => vi.restoreAllMocks());

async function begin() {
  const work = await openScript();
  lookAt(work);
  const assistant = new ScriptAssistant(work);
  await say(assistant, "写一部3集的悬疑短剧《旧信》", "overview");
  await say(assistant, "第1集", "detail");
  return { work, assistant };
}

const there = async ({ script }: ScriptWork) =>
  (await getFullProject(serverIdOf(script.id))).script;

const linesOf = ({ episodes }: ScriptModel) =>
  episodes[0]!.scenes.map(({ dialogues }) => dialogues.map(({ content }) => content));

function deleteNothing(): void {
  vi.spyOn(Projects.prototype, "removeParts").mockImplementation(() => {});
  vi.spyOn(Projects.prototype, "replaceScenes").mockImplementation(function (
    this: Projects,
    episode,
    drafts,
  ) {
    for (const draft of drafts) this.addScene(episode, draft);
  });
}

function keepNoIdsOfLines(): void {
  const { scenesOf } = Projects.prototype;
  vi.spyOn(Projects.prototype, "scenesOf").mockImplementation(function (this: Projects, episode) {
    return scenesOf.call(this, episode).map((scene) => ({
      ...scene,
      dialogues: scene.dialogues.map((line) => ({ ...line, id: "", character_id: "" })),
    }));
  });
}

function failAfterWriting(): void {
  const send = fetch;
  let last = "";
  vi.spyOn(globalThis, "fetch").mockImplementation((url, options) => {
    const fails = last.endsWith("/generate-script");
    last = String(url);
    return fails ? Promise.reject(new TypeError("Failed to fetch")) : send(url, options);
  });
}

const answerFirstList = (status: number, data?: object) => () => {
  const send = fetch;
  const spy = vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
    if (!String(url).includes("/projects/?")) return send(url, options);
    spy.mockRestore();
    return Response.json({ data }, { status });
  });
};

it.each([
  ["replaces what it writes anew", []],
  ["lists nothing as null", [answerFirstList(200, { items: null, total: 0 })]],
  ["fails when the script begins", [answerFirstList(503)]],
  ["deletes nothing and keeps no ids of lines", [deleteNothing, keepNoIdsOfLines]],
  ["can't be asked at once for what it has created", [deleteNothing, failAfterWriting]],
])("shows nothing twice with a server that %s", async (_, habits) => {
  const former = await getEveryProject();
  for (const habit of habits) habit();
  const { work, assistant } = await begin();
  expect(await getEveryProject()).toHaveLength(former.length + 1);
  const lines = linesOf(work.script);
  expect(lines.map(({ length }) => length)).toEqual([4, 4, 5, 5, 5]);
  expect(linesOf(await there(work))).toEqual(lines);
  const ids = allParts(work.script).map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);

  await say(assistant, "重写第1集", "detail");
  await work.refresh();
  const rewritten = linesOf(work.script);
  expect(rewritten).toHaveLength(lines.length);
  expect(rewritten.flat().filter((line) => lines.flat().includes(line))).toEqual([]);

  await say(assistant, "删掉第1集的第1场", "edit");
  await work.refresh();
  expect(linesOf(work.script)).toEqual(rewritten.slice(1));

  await say(assistant, "写一部3集的爱情短剧《晴天》", "overview");
  await work.refresh();
  expect(work.script.episodes).toMatchObject(
    [1, 2, 3].map((episodeNumber) => ({ episodeNumber, scenes: [] })),
  );
});

it("renames a character in all texts, also in those that the answer leaves out", async () => {
  const { work, assistant } = await begin();
  const { name } = work.script.characters[0]!;
  work.change((script) => script.copyWith({ description: `${name}收到一封旧信。` }));
  await say(assistant, `把${name}改名叫方小鱼`, "edit");
  const { description, characters, episodes } = work.script;
  expect(JSON.stringify([description, characters, episodes])).not.toContain(name);
  expect(description).toBe("方小鱼收到一封旧信。");
});

it("undoes and redoes a change that the server had saved at once", async () => {
  const { work, assistant } = await begin();
  const former = linesOf(work.script);
  await say(assistant, "重写第1集", "detail");
  const rewritten = linesOf(work.script);
  for (const lines of [former, rewritten, former]) {
    await assistant.takeBack();
    await work.refresh();
    expect(linesOf(work.script)).toEqual(lines);
    expect(linesOf(await there(work))).toEqual(lines);
  }
});

it("undoes a change, but not what another device had written just before it", async () => {
  const { work, assistant } = await begin();
  const [first] = work.script.episodes;
  await updateEpisode(first!.id, first!.copyWith({ title: "别处" }), { isDraft: true });
  await say(assistant, "删掉第1集的第1场", "edit");
  await assistant.takeBack();
  expect(work.script.episodes[0]).toMatchObject({ title: "别处", scenes: first!.scenes });
});

it("undoes new scenes, but not what another device has written meanwhile", async () => {
  const { work, assistant } = await begin();
  const lines = linesOf(work.script);
  const [, second] = work.script.episodes;
  const send = fetch;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
    if (String(url).endsWith("/generate-script"))
      await updateEpisode(second!.id, second!.copyWith({ title: "别处" }), { isDraft: true });
    return send(url, options);
  });
  await say(assistant, "重写第1集", "detail");
  await assistant.takeBack();
  expect(linesOf(work.script)).toEqual(lines);
  expect(work.script.episodes[1]!.title).toBe("别处");
});

it("undoes a new outline without its characters' words, though the server refuses a part", async () => {
  const { work, assistant } = await begin();
  const [hero] = work.script.characters;
  work.change((script) => changePart(script, hero!.id, { name: "苏晴" }));
  const { characters } = work.script;
  await say(assistant, "写一部2集的喜剧《猫的早餐》", "overview");
  await server.fail({ path: "/api/v1/characters/", status: 400 });
  await assistant.takeBack();
  await work.sync();
  expect(work.script.characters).toEqual(characters);
});

it("asks only once before rewriting an episode, though the server replaces it at once", async () => {
  const { work, assistant } = await begin();
  const shots = [new ShotModel({ shotNumber: 1, generatedImages: ["a.jpg"] })];
  const { id } = work.script.episodes[0]!.scenes[0]!;
  work.change((script) => changePart(script, id, { shots }));
  vi.mocked(askToReplace).mockClear();
  await say(assistant, "重写第1集", "detail");
  expect(askToReplace).toHaveBeenCalledOnce();
});

it("recognises scenes in an answer without ids, and keeps their shots and what was typed meanwhile", async () => {
  const { work, assistant } = await begin();
  const lines = linesOf(work.script);
  const { id, dialogues } = work.script.episodes[0]!.scenes[1]!;
  const shots = [new ShotModel({ shotNumber: 1, generatedImages: ["a"] })];
  work.change((script) => changePart(script, id, { shots }));

  const answering = say(assistant, "删掉第1集的第1场", "edit");
  work.change((script) => changePart(script, dialogues[0]!.id, { content: "有人吗？" }));
  await answering;

  const typed = lines.with(1, lines[1]!.with(0, "有人吗？"));
  expect(linesOf(work.script)).toEqual(typed.slice(1));
  expect(work.script.episodes[0]!.scenes[0]!.shots).toEqual(shots);
  expect(linesOf(await there(work))).toEqual(typed);
});

it("keeps shots and stage directions if a change has reworded a whole scene", async () => {
  const { work, assistant } = await begin();
  const { id, stageDirection } = work.script.episodes[0]!.scenes[0]!;
  const shots = [new ShotModel({ shotNumber: 1, generatedImages: ["a"] })];
  work.change((script) => changePart(script, id, { shots }));
  await say(assistant, "把旧钟楼改成老码头", "edit");
  const moved = expect.stringContaining("老码头");
  expect(work.script.episodes[0]!.scenes[0]).toMatchObject({
    location: moved,
    description: moved,
    stageDirection,
    shots,
  });
});

it("writes an episode that has another number on the server", async () => {
  deleteNothing();
  const { work, assistant } = await begin();
  await generateOutline("写一部3集的爱情短剧《晴天》", work.script.id);
  await work.refresh();
  await say(assistant, "第6集", "detail");
  expect(work.messages.at(-1)?.content).toBe("剧本第 6 集详细内容生成完成！");
});

it("leaves no gaps in the numbers when the server has replaced another device's scenes", async () => {
  const { work, assistant } = await begin();
  await generateEpisodeScript(work.script.episodes[1]!.id, work.script);
  await say(assistant, "第2集", "detail");
  const { scenes } = work.script.episodes[1]!;
  expect(scenes.map(({ sceneNumber }) => sceneNumber)).toEqual([1, 2, 3, 4]);
});

it("doesn't save an added part that the person may still discard", async () => {
  const { work } = await begin();
  const { episodes } = await there(work);
  const editor = new ScriptEditor(work);
  const saving = work.save();
  editor.addScene(work.script.episodes[0]!);
  editor.addEpisode();
  await saving;
  await work.sync();
  editor.discard();
  await work.sync();
  expect((await there(work)).episodes).toEqual(episodes);
});

async function saved(work: ScriptWork): Promise<string | undefined> {
  const toast = vi.spyOn(CustomSnackBar, "showCenterToast");
  await saveAndTell(work, { saved: "完全保存", failed: "" });
  return toast.mock.lastCall?.[0];
}

it.each([
  ["a removal", (script: ScriptModel) => script.copyWith({ episodes: script.episodes.slice(1) })],
  [
    "a changed character",
    (script: ScriptModel) => changePart(script, script.characters[0]!.id, { name: "苏晴" }),
  ],
])("says at each save that %s stays on the phone", async (_, edit) => {
  const { work } = await begin();
  expect(await saved(work)).toBe("完全保存");
  work.change(edit);
  expect(await saved(work)).toContain("部分内容已同步到后端（3/4）");
  expect(await saved(work)).toContain("部分内容已同步到后端（3/4）");
});

it("saves an unchanged script again if the server no longer has it", async () => {
  const { work } = await begin();
  await deleteProject(work.script.id, decided());
  expect(await saved(work)).toBe("完全保存");
  expect(linesOf(await there(work))).toEqual(linesOf(work.script));
});

it("withdraws all offers of a script when the script is deleted", async () => {
  vi.spyOn(pages, "openOverlay").mockResolvedValue(true);
  vi.spyOn(pages, "remove").mockReturnValue();
  const { work } = await begin();
  const { id, title, description } = work.script;
  const offer = { title, description, genre: "悬疑", tags: [], scriptData: {}, price: 9.9 };
  for (let count = 0; count < 2; count++)
    await noteOffer(id, await createScript({ ...offer, isPublic: true }, decided()));
  const others = (await fetchScripts(1)).items.filter((script) => script.title !== title);

  expect(await askToDelete(work)).toBe(true);
  expect((await fetchScripts(1)).items).toEqual(others);
});
