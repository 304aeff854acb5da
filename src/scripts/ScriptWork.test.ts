/*
 * Tests how ScriptWork saves, merges and undoes changes, against a test server. Edits come from
 * three sides: the work itself, another device that saves straight to the server, and another tab
 * or a reloaded page, which is a second ScriptWork made from the copy on the phone. Most tests
 * start from the saved script that begin gives them, and end each work that they opened.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { ChatMessageModel } from "../api/scripts/ChatMessageModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { deleteProject, getFullProject } from "../api/scripts/projects";
import { saveScript } from "../api/scripts/saveScript";
import { SceneModel } from "../api/scripts/SceneModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { session } from "../api/Session";
import { decided } from "../api/testDecision";
import { useTestServer } from "../api/testServer";
import { changePart } from "./changePart";
import { openScript } from "./openScript";
import { scriptCopies } from "./scriptCopies";
import { ScriptWork } from "./ScriptWork";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn());

const describe = (description: string) => (script: ScriptModel) => script.copyWith({ description });

const rename = (title: string) => (script: ScriptModel) => script.copyWith({ title });

/**
 * The ids are random, so episodes added on two devices are different parts even if both take the
 * same number.
 */
const addEpisode = (title: string) => (script: ScriptModel) => {
  const scene = new SceneModel({ id: crypto.randomUUID(), sceneNumber: 1, location: "旧宅" });
  const episodeNumber = script.episodes.length + 1;
  const episode = { id: crypto.randomUUID(), episodeNumber, title, scenes: [scene] };
  return script.copyWith({ episodes: [...script.episodes, new EpisodeModel(episode)] });
};

const placeOf = (script: ScriptModel) => script.episodes[0]!.scenes[0]!;

const move = (location: string) => (script: ScriptModel) =>
  changePart(script, placeOf(script).id, { location });

/**
 * Plays another device: it reads the script from the server, edits it and saves it, and the work
 * under test isn't told.
 */
async function saveElsewhere(id: string, edit: (script: ScriptModel) => ScriptModel) {
  const known = await getFullProject(id);
  await saveScript(edit(known.script), known, crypto.randomUUID());
}

/**
 * Gives a script that is already on the server with a description and one episode, so that later
 * edits have a common starting point.
 */
async function begin() {
  const work = await openScript();
  work.change(describe("雨夜。"));
  work.change(addEpisode("来信"));
  expect(await work.save()).toBe(true);
  return work;
}

const saved = async (id: string) => (await getFullProject(id)).script;

/**
 * Storing and saving go on in the background, so a check is repeated for up to four seconds.
 */
const soon = (check: () => void | Promise<void>) => vi.waitFor(check, 4000);

/**
 * The copy on the phone for the person who is signed in. It has to exist already.
 */
const kept = async (id: string) => (await scriptCopies.read(id, session.currentUser?.id))!;

it("saves the whole script, with later edits and the chat", async () => {
  const work = await begin();
  work.change((script) => script.copyWith({ title: "第三条规矩" }));
  work.say(new ChatMessageModel({ id: "m1", content: "写一个雨夜", isUser: true }));
  expect(work.state).toBe("unsaved");
  await work.save();

  expect(work.state).toBe("saved");
  expect(await saved(work.script.id)).toMatchObject({
    title: "第三条规矩",
    description: "雨夜。",
    episodes: [{ title: "来信", scenes: [{ location: "旧宅" }] }],
    dialogHistory: [{ content: "写一个雨夜" }],
  });
  work.end();
});

it("merges the changes of two devices, and keeps both where they changed the same text", async () => {
  const work = await begin();
  const { id } = work.script;
  await saveElsewhere(id, (script) =>
    rename("来信")(addEpisode("另一封信")(describe("雪夜。")(script))),
  );
  work.change(rename("旧信"));
  work.change(describe("雾夜。"));
  work.change(addEpisode("回信"));
  expect(await work.save()).toBe(true);

  // Only the description keeps both texts, the other device's first. Of the two titles, the one
  // from here wins.
  expect(work.script).toMatchObject({ title: "旧信", description: "雪夜。\n雾夜。" });
  // Both devices numbered their new episode 2. The one that reached the server first keeps its
  // number, and the one from here becomes 3.
  const episodes = [
    { title: "来信", episodeNumber: 1 },
    { title: "另一封信", episodeNumber: 2 },
    { title: "回信", episodeNumber: 3 },
  ];
  expect(work.script).toMatchObject({ episodes });
  expect(await saved(id)).toMatchObject({ episodes, description: work.script.description });
  work.end();
});

it("prefers words from another device to the assistant's, even after a reload, and says so", async () => {
  const work = await begin();
  const { id } = work.script;
  work.change(describe("雨夜，林夏来了。"));
  // The assistant works from this version, which has the edit above, though that isn't saved yet.
  const basis = work.takeBasis();
  const answer = rename("苏晴")(move("苏宅")(describe("雨夜，苏晴来了。")(basis.script)));
  await work.takeAnswer(basis, () => answer);
  work.release(basis);
  // That the words are the assistant's has to outlast the reload, so the copy on the phone must be
  // written before it is read below.
  await work.keepOnPhone();
  // Changes the place and the description, as the answer did, but not the title.
  await saveElsewhere(id, (script) => move("码头")(describe("雪夜。")(script)));

  const again = new ScriptWork(await kept(id), session.currentUser?.id, () => {});
  expect(await again.save()).toBe(true);
  const script = await saved(id);
  // Both sides changed the place, and the assistant's 苏宅 gives way. The chat message checked below
  // tells the person so.
  expect(placeOf(script).location).toBe("码头");
  expect(script).toMatchObject({ title: "苏晴", description: "雪夜。\n雨夜，苏晴来了。" });
  expect(script.dialogHistory).toMatchObject([
    { content: expect.stringMatching(/已保留.*码头$/s) },
  ]);
  work.end();
});

it("restores unsaved changes, and creates nothing twice after a lost answer", async () => {
  const work = await begin();
  const { id } = work.script;
  work.change(addEpisode("回信"));
  // The save reaches the server but its answer doesn't come back, so the work has to count it as
  // failed.
  await server.fail({ path: `/api/v1/projects/${id}/script`, lose_answer: true });
  expect(await work.save()).toBe(false);
  expect(work.state).toBe("failed");
  work.change(describe("雨夜，灯灭了。"));
  // Nothing here asks for the copy to be written: a change does that by itself, a little later.
  await soon(async () => expect((await kept(id)).script.description).toBe("雨夜，灯灭了。"));

  const again = new ScriptWork(await kept(id), session.currentUser?.id, () => {});
  expect(await again.save()).toBe(true);
  // toMatchObject wants arrays of the same length, so a second 回信 would fail here.
  expect(await saved(id)).toMatchObject({
    description: "雨夜，灯灭了。",
    episodes: [{ title: "来信" }, { title: "回信" }],
  });
  work.end();
});

it("goes on saving a script after its last page has closed", async () => {
  const work = await begin();
  const { id } = work.script;
  await server.fail({ path: `/api/v1/projects/${id}/script`, status: 503 });
  work.change(describe("雪夜。"));
  expect(await work.save()).toBe(false);
  // Not awaited, so that the only page closes while the save is still under way.
  void work.save();
  work.end();
  await soon(() => expect(scriptCopies.unsaved(session.currentUser?.id)).toEqual([]));
  expect(await saved(id)).toMatchObject({ description: "雪夜。" });
});

it("removes an episode from the server, unless another device has edited it", async () => {
  const work = await begin();
  const { id } = work.script;
  work.change(addEpisode("回信"));
  await work.save();
  await saveElsewhere(id, (script) =>
    script.copyWith({
      episodes: script.episodes.map((each) =>
        each.title === "回信" ? each.copyWith({ description: "新写的" }) : each,
      ),
    }),
  );
  // Removes both episodes. 来信 goes, since nobody else touched it, while 回信 stays with the other
  // device's words.
  work.change((script) => script.copyWith({ episodes: [] }));
  await work.save();
  expect(await saved(id)).toMatchObject({ episodes: [{ title: "回信", description: "新写的" }] });
  work.end();
});

it("shares one work between the pages that open the same script", async () => {
  const work = await begin();
  // Two pages hold the work now, so the first end() doesn't finish it and the next opening gets
  // the same one.
  expect(await openScript(work.script.id)).toBe(work);
  work.end();
  expect(await openScript(work.script.id)).toBe(work);
  // Opened three times and ended once so far, so two more ends are due.
  work.end();
  work.end();
});

it("accepts that a script was deleted elsewhere, unless it was edited here since", async () => {
  const work = await begin();
  const { id } = work.script;
  await deleteProject(id, decided());
  await expect(work.refresh()).rejects.toThrow("剧本不存在");
  // Nothing was unsaved here, so the deletion leaves nothing to save.
  expect(work.state).toBe("saved");

  work.change(describe("雪夜。"));
  expect(await work.save()).toBe(true);
  // The server had nothing left of the script, so the save must bring back the episode too, not
  // just the new description.
  expect(await saved(id)).toMatchObject({ description: "雪夜。", episodes: [{ title: "来信" }] });
  work.end();
});

it("doesn't save a change that was undone in another tab", async () => {
  const work = await begin();
  const { id, title } = work.script;
  await work.keepOnPhone();
  const otherTab = new ScriptWork(await kept(id), session.currentUser?.id, () => {});
  work.change(rename("旧信"));
  await work.keepOnPhone();
  otherTab.change(describe("雪夜。"));
  // Storing also takes in what the first tab has put on the phone, here the title 旧信.
  await otherTab.keepOnPhone();
  work.change(rename(title));
  await work.keepOnPhone();

  // This tab hasn't looked at the phone since, so it still shows the title that the first tab has
  // already taken back.
  expect(otherTab.script.title).toBe("旧信");
  expect(await otherTab.save()).toBe(true);
  // Saving what this tab shows would bring 旧信 to the server. The newer copy on the phone decides
  // instead.
  expect(await saved(id)).toMatchObject({ title, description: "雪夜。" });
  work.end();
});

it("undoes an answer, but not what another tab changed before it, or another device after it", async () => {
  const work = await begin();
  await work.keepOnPhone();
  const otherTab = new ScriptWork(await kept(work.script.id), session.currentUser?.id, () => {});
  otherTab.change(rename("旧信"));
  await otherTab.keepOnPhone();

  const basis = work.takeBasis();
  // Takes in the other tab's title between basis and answer. It must not count as part of the
  // answer, or undoing would remove it.
  await work.keepOnPhone();
  await work.takeAnswer(basis, describe("雪夜。"));
  work.say(new ChatMessageModel({ id: "m1", content: "改好了" }));
  work.noteChange(basis, "m1");
  await work.save();
  await saveElsewhere(work.script.id, describe("雾夜。"));
  work.takeBack(new ChatMessageModel({ id: "m2", content: "已撤销" }), true);
  expect(work.script).toMatchObject({ title: "旧信", description: "雨夜。" });
  await work.save();
  // The undoing put back 雨夜, while the other device had turned the saved 雪夜 into 雾夜. The other
  // device's text wins, and the two aren't joined as two typed texts would be.
  expect(work.script).toMatchObject({ title: "旧信", description: "雾夜。" });
  work.end();
});

it("stores the changes of two tabs to the same script", async () => {
  const work = await begin();
  const { id } = work.script;
  const owner = session.currentUser?.id;
  // Read before either tab changes anything, so neither knows of the other's edit.
  const copy = await kept(id);
  const otherTab = new ScriptWork(copy, owner, () => {});
  work.change(addEpisode("回信"));
  work.end();
  otherTab.change(describe("雪夜。"));
  otherTab.end();

  // Each tab has only its own change. The one that stores last must merge it into the copy on the
  // phone, or the other change would be lost.
  const both = { description: "雪夜。", episodes: [{ title: "来信" }, { title: "回信" }] };
  await soon(async () => expect((await kept(id)).script).toMatchObject(both));
});
