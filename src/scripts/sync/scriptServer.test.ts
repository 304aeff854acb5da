/*
 * Tests how scripts are saved to and read from a test server when answers get lost, calls are
 * repeated or refused, and other tabs or devices change the same script. Most tests start from
 * `written`, save through a `ScriptWork`, disturb `fetch` or the server's records, and then
 * compare the phone's script with what the server holds. Records made directly with calls such as
 * `createScene` stand for another device, while `reloaded` stands for a new page or a second tab.
 * Each script has a random title, by which the lists are searched.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { request } from "../../api/request";
import { CharacterModel, NEW_CHARACTER } from "../../api/scripts/CharacterModel";
import { ChatMessageModel } from "../../api/scripts/ChatMessageModel";
import { DialogueModel } from "../../api/scripts/DialogueModel";
import { EpisodeModel } from "../../api/scripts/EpisodeModel";
import {
  createEpisode,
  createScene,
  updateEpisode,
  updateScene,
} from "../../api/scripts/projectRecords";
import { deleteProject, getAllProjects, getFullProject } from "../../api/scripts/projects";
import { SceneModel } from "../../api/scripts/SceneModel";
import { generateSceneShots } from "../../api/scripts/scriptGeneration";
import { serverIdOf } from "../../api/scripts/ScriptLinks";
import { ShotModel } from "../../api/scripts/ShotModel";
import { session } from "../../api/Session";
import { decided } from "../../api/testDecision";
import { useTestServer } from "../../api/testServer";
import { keptScripts } from "../../saved/keptScripts";
import { renameCharacter } from "../castNames";
import { changePart } from "../changePart";
import { openScript } from "../openScript";
import { scriptCopies } from "../scriptCopies";
import { ScriptWork } from "../ScriptWork";
import { fetchNewScript } from "./scriptServer";

const server = useTestServer({ samples: "people", hasOwnCalls: false });
beforeEach(() => server.signIn());
// Several tests replace the global `fetch` and leave it so, which would disturb the tests after
// them.
afterEach(() => vi.restoreAllMocks());

const newId = () => crypto.randomUUID();

/**
 * The line's text comes from the location, so scenes at different places also differ in what is
 * said. Without a `characterId`, the line has no speaker.
 */
const sceneAt = (location: string, sceneNumber: number, characterId = "") =>
  new SceneModel({
    id: newId(),
    sceneNumber,
    location,
    dialogues: [new DialogueModel({ id: newId(), characterId, content: `${location}有人吗？` })],
  });

/**
 * Place and number are fixed, so two of these differ only in id and description, like scenes that
 * two devices add at the same moment.
 */
const thirdScene = (description: string) => sceneAt("码头", 3).copyWith({ description });

const secondEpisode = (description: string) =>
  new EpisodeModel({ id: newId(), episodeNumber: 2, title: "第2集", description });

/**
 * Fills a new script but doesn't save it, so each test decides what goes wrong with the first
 * save. The hero speaks in the first scene, which lets tests check that a line still points to its
 * character.
 */
async function written() {
  const work = await openScript();
  const hero = new CharacterModel({ id: newId(), name: "林夏" });
  const scenes = [sceneAt("旧宅", 1, hero.id), sceneAt("码头", 2)];
  const episode = new EpisodeModel({ id: newId(), episodeNumber: 1, title: "来信", scenes });
  // A random title keeps the scripts of different tests apart in `listed` and `kept`.
  const title = newId();
  work.change((script) => script.copyWith({ title, characters: [hero], episodes: [episode] }));
  work.say(new ChatMessageModel({ id: newId(), content: "写一个雨夜" }));
  return { work, title, hero, episode };
}

/**
 * Reads the server's copy without the phone's merging, so its ids are the server's and not those
 * of `work.script`.
 */
const there = async ({ script }: ScriptWork) =>
  (await getFullProject(serverIdOf(script.id))).script;

/**
 * Returns a list rather than one project, because a second project with the same title is just
 * what many tests want to rule out.
 */
const listed = async (title: string) =>
  (await getAllProjects()).filter((project) => project.title === title);

const kept = (title: string) => keptScripts.items.filter((project) => project.title === title);

/**
 * Builds a second `ScriptWork` from what is stored on the phone, so nothing that was only in
 * memory helps it. The first one stays usable, which is why this also serves as another tab.
 */
async function reloaded(work: ScriptWork): Promise<ScriptWork> {
  const owner = session.currentUser?.id;
  await work.keepOnPhone();
  return new ScriptWork((await scriptCopies.read(work.script.id, owner))!, owner, () => {});
}

/** The next POST to an address with this `end` reaches the server, but its answer is lost. */
function loseAnswer(end: string): void {
  // Keeps the real function before it is replaced. Calling `fetch` inside the mock would call the
  // mock again without end.
  const send = fetch;
  const spy = vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
    // Waits for the server's response first, so the record exists by the time the call fails.
    const response = await send(url, options);
    if (options?.method !== "POST" || !String(url).endsWith(end)) return response;
    // Only one answer is lost. Later calls, including the repeated creation, go straight to the
    // server.
    spy.mockRestore();
    // `fetch` rejects with a `TypeError` when the network fails, so the code under test sees an
    // ordinary lost connection.
    throw new TypeError("Failed to fetch");
  });
}

it.each(["/projects/", "/characters/", "/episodes/", "/scenes/", "/dialog-history"])(
  "creates nothing twice after a lost answer from %s, more typing and a reload",
  async (call) => {
    const { work, title, episode } = await written();
    loseAnswer(call);
    expect(await work.save()).toBe(false);
    // In the case of "/episodes/", the server already has the episode as "来信", so the phone's
    // title no longer matches the record that has to be found.
    work.change((script) => changePart(script, episode.id, { title: "回信" }));
    const again = await reloaded(work);
    expect(await again.save()).toBe(true);

    // `toMatchObject` also compares the length of arrays, so a second project would fail here, as
    // would a third scene in the count.
    expect(await listed(title)).toMatchObject([{ id: work.script.id, sceneCount: 2 }]);
    const script = await there(again);
    // The line has to name the character by the server's id, which shows that the speaker was
    // translated when the scene was sent.
    const dialogues = [{ characterId: script.characters[0]!.id }];
    expect(script).toMatchObject({
      characters: [{ name: "林夏" }],
      episodes: [
        { title: "回信", scenes: [{ location: "旧宅", dialogues }, { location: "码头" }] },
      ],
      dialogHistory: [{ content: "写一个雨夜" }],
    });
    // Uses the phone's id of the scene, so the link to the server's record must have survived the
    // lost answer and the reload.
    expect(await generateSceneShots(episode.scenes[0]!.id)).not.toEqual([]);
  },
);

it("creates nothing twice when the browser sends each creation again by itself", async () => {
  const send = fetch;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
    // The first answer is dropped and the second one returned, so each creation reaches the server
    // twice while the caller notices only one.
    if (options?.method === "POST") await send(url, options);
    return send(url, options);
  });
  const { work, title } = await written();
  expect(await work.save()).toBe(true);
  expect(await listed(title)).toMatchObject([
    { characterCount: 1, episodeCount: 1, sceneCount: 2 },
  ]);
});

it.each(["/projects/", "/scenes/"])(
  "creates nothing twice when a call to %s arrives only after a reload",
  async (call) => {
    const send = fetch;
    const held: Parameters<typeof fetch>[] = [];
    vi.spyOn(globalThis, "fetch").mockImplementation((url, options) => {
      // Holds back just the first call to the address. The repeated one after the reload passes,
      // since `held` is no longer empty.
      if (held.length > 0 || !String(url).endsWith(call)) return send(url, options);
      held.push([url, options]);
      throw new TypeError("Failed to fetch");
    });
    const { work, title } = await written();
    expect(await work.save()).toBe(false);
    expect(await (await reloaded(work)).save()).toBe(true);
    // Delivers the call only now, when the reloaded script has already been saved. It must not add
    // another project or scene.
    await send(...held[0]!);
    expect(await listed(title)).toMatchObject([{ sceneCount: 2 }]);
  },
);

it.each([
  ["saves what it had", undefined],
  ["has changed the scene", "车站"],
])("creates no scene twice when its answer was lost and another tab %s", async (_, location) => {
  const { work, episode } = await written();
  await work.save();
  // Made before the scene is added, so this tab doesn't know the scene at first.
  const otherTab = await reloaded(work);
  otherTab.change((script) => script.copyWith({ description: "雪夜。" }));
  await otherTab.keepOnPhone();
  const scene = sceneAt("新场景位置", 3);
  work.change((script) => changePart(script, episode.id, { scenes: [...episode.scenes, scene] }));
  loseAnswer("/scenes/");
  expect(await work.save()).toBe(false);

  if (location) {
    // The scene was added in the first tab, so this one has to take it over from the phone's
    // storage before it can change it.
    await otherTab.keepOnPhone();
    otherTab.change((script) => changePart(script, scene.id, { location }));
  }
  // The two saves run one after the other, the other tab's first. It therefore meets the record
  // whose answer the first tab lost.
  expect([await otherTab.save(), await work.save()]).toEqual([true, true]);
  // An empty object matches any scene, so the first two only count. A duplicate would make four
  // scenes instead of three.
  const scenes = [{}, {}, { location: location ?? scene.location }];
  for (const script of [await there(work), work.script, otherTab.script])
    expect(script).toMatchObject({ description: "雪夜。", episodes: [{ scenes }] });
});

it.each([
  ["at one place", "老人丢了钥匙。", "老人遇见一只白猫。"],
  ["without a word yet", "", ""],
])("keeps both of two new parts that two devices add at once, %s", async (_, mine, theirs) => {
  const { work, episode } = await written();
  await work.save();
  // The other device's parts get ids that this phone has never seen. They have the same numbers,
  // place and title as the phone's own below.
  await createScene(serverIdOf(episode.id), thirdScene(theirs), newId());
  await createEpisode(serverIdOf(work.script.id), secondEpisode(theirs), newId());

  const scenes = [...episode.scenes, thirdScene(mine)];
  work.change((script) => changePart(script, episode.id, { scenes }));
  work.change((script) => script.copyWith({ episodes: [...script.episodes, secondEpisode(mine)] }));
  expect(await work.save()).toBe(true);
  for (const script of [await there(work), work.script]) {
    const [first, ...others] = script.episodes;
    // Leaves out the two scenes that both devices share, and the first episode. The descriptions
    // are sorted, since the order of two parts with one number doesn't matter here.
    const added = [first!.scenes.slice(2), others].map((parts) =>
      parts.map(({ description }) => description).toSorted(),
    );
    // In the second row both texts are empty, so the result must be two empty strings. Taking
    // equal blanks for one part would leave a single one.
    expect(added).toEqual([[mine, theirs].toSorted(), [mine, theirs].toSorted()]);
  }
});

it("calls somebody by their new name in a scene that another device adds", async () => {
  const { work, hero, episode } = await written();
  await work.save();
  work.change((script) => renameCharacter(script, hero.id, "苏晴"));
  await work.save();
  // `hero` is still the object from before the renaming, so the line carries the old name "林夏", as
  // on a device that hasn't heard of the new one.
  const line = new DialogueModel({ characterName: hero.name, content: "有人吗？" });
  const scene = sceneAt("车站", 3).copyWith({ dialogues: [line] });
  await createScene(serverIdOf(episode.id), scene, newId());
  await work.refresh();
  expect(work.script.episodes[0]!.scenes[2]!.dialogues).toMatchObject([{ characterName: "苏晴" }]);
});

it("shows the genre on another device, even the one that stands for none", async () => {
  const { work } = await written();
  work.change((script) => script.copyWith({ genre: "剧情" }));
  await work.save();
  // Without a known script, the genre must come from the server. "剧情" is also what `wordsOf` sends
  // for an empty genre, so it could be mistaken for none.
  const otherDevice = await fetchNewScript(serverIdOf(work.script.id), undefined);
  expect(otherDevice.script.genre).toBe("剧情");
});

it("keeps removals and unsendable changes when another device saves", async () => {
  const { work, hero, episode, title } = await written();
  await work.save();
  const shots = [new ShotModel({ shotNumber: 1, generatedImages: ["a"], imageRatio: "16:9" })];
  work.change((script) => changePart(script, hero.id, { name: "苏晴", faceId: "f1" }));
  // One new scene replaces both old ones, so "旧宅" and "码头" are gone from the phone.
  work.change((script) => changePart(script, episode.id, { scenes: [sceneAt("车站", 1)] }));
  // Reads the id back from the script, because the scene was created inside the change before.
  work.change((script) => changePart(script, script.episodes[0]!.scenes[0]!.id, { shots }));
  work.change((script) => script.copyWith({ coverImageUrl: "cover" }));
  expect(await work.save()).toBe(true);
  const [first, second] = (await there(work)).episodes[0]!.scenes;
  // The server still has "码头" after the save. The phone must keep it hidden by itself, which the
  // checks after the reload and refresh prove.
  expect([first!.location, second!.location]).toEqual(["车站", "码头"]);

  const theirs = episode.copyWith({ description: "雪夜。" });
  // Writes past `work`, as another device would. It changes the description while the phone then
  // changes the title, so both changes have to survive.
  await updateEpisode(serverIdOf(episode.id), theirs, { isDraft: true });
  const again = await reloaded(work);
  again.change((script) => changePart(script, episode.id, { title: "回信" }));
  expect(await again.save()).toBe(true);
  await again.refresh();
  const words = { title: "回信", description: "雪夜。" };
  expect((await there(again)).episodes).toMatchObject([words]);
  // The face, the ratio in `shots` and the removal must all come through the reload, the save and
  // the refresh.
  expect(again.script).toMatchObject({
    coverImageUrl: "cover",
    characters: [{ name: "苏晴", faceId: "f1" }],
    episodes: [{ ...words, scenes: [{ location: "车站", shots }] }],
  });
  expect(await listed(title)).toMatchObject([{ sceneCount: 1, coverImageUrl: "cover" }]);
});

it("keeps the ratio of pictures that the server has made again", async () => {
  const { work, episode } = await written();
  // Puts a picture into the second scene on the phone only. The scene is returned so that a test
  // can also write it to the server directly.
  const painted = (url: string) => {
    const shot = new ShotModel({ shotNumber: 1, generatedImages: [url], imageRatio: "16:9" });
    const scene = episode.scenes[1]!.copyWith({ shots: [shot] });
    work.change((script) => changePart(script, scene.id, scene));
    return scene;
  };
  painted("a");
  await work.save();
  const scene = painted("b");
  // The server now has picture "b" while the last saved version has "a". The ratio can be found
  // only in the phone's current script, the last place where `shotWith` looks.
  await updateScene(serverIdOf(scene.id), scene, { withShots: true });
  await work.refresh();
  expect(work.script.episodes[0]!.scenes[1]!.shots).toEqual(scene.shots);
});

it("sends the rest when one record is refused, and says how far it got", async () => {
  const { work, episode } = await written();
  await work.save();
  work.change((script) => changePart(script, episode.id, { title: "长".repeat(1001) }));
  // This scene belongs to the episode whose title is refused, and its change must arrive all the
  // same.
  work.change((script) => changePart(script, episode.scenes[0]!.id, { description: "雨" }));
  expect(await work.save()).toBe(false);
  expect(work).toMatchObject({
    problem: "分集更新失败: 内容过长，请精简后重试（第1集）",
    stepsDone: 2,
  });
  expect((await there(work)).episodes[0]!.scenes[0]!.description).toBe("雨");

  work.change((script) => changePart(script, episode.id, { title: "短" }));
  // Going back to an empty description has to be sent too, or the server would keep "雨".
  work.change((script) => changePart(script, episode.scenes[0]!.id, { description: "" }));
  expect(await work.save()).toBe(true);
  expect((await there(work)).episodes).toMatchObject([
    { title: "短", scenes: [{ description: "" }, {}] },
  ]);
});

it("creates a project again only if it was deleted, and edited here since", async () => {
  const { work, title } = await written();
  await work.save();
  work.change((script) => script.copyWith({ description: "雪夜。" }));
  await server.fail({ path: `/api/v1/projects/${serverIdOf(work.script.id)}`, status: 429 });
  // A refusal that may pass doesn't mean that the project is gone, so this save must fail rather
  // than create it anew.
  expect(await work.save()).toBe(false);
  await deleteProject(work.script.id, decided());
  // The empty list also shows that the failed save made no second project, since that one would
  // still be listed.
  expect(await listed(title)).toEqual([]);

  expect(await work.save()).toBe(true);
  // Both scenes are back although they had been saved before, so the records inside the project
  // are created again with it.
  expect(await listed(title)).toMatchObject([{ description: "雪夜。", sceneCount: 2 }]);
});

it.each([400, 403, 200])(
  "creates a project only once if the server refuses unknown ones with %i",
  async (status) => {
    const send = fetch;
    vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
      const response = await send(url, options);
      // Only reading is disguised. The server's 404 for an unknown project turns into another
      // status, even a 200 whose body reports no success.
      const isUnknown = options?.method === "GET" && response.status === 404;
      return isUnknown ? Response.json({ success: false }, { status }) : response;
    });
    const { work, title } = await written();
    expect(await work.save()).toBe(true);

    work.change((script) => script.copyWith({ description: "雪夜。" }));
    // Here the project exists but is refused with 403. The status alone can't tell this from an
    // unknown project, but the server's list still has it.
    await server.fail({ path: `/api/v1/projects/${serverIdOf(work.script.id)}`, status: 403 });
    expect(await work.save()).toBe(false);
    expect(await listed(title)).toHaveLength(1);

    await deleteProject(work.script.id, decided());
    expect(await work.save()).toBe(true);
    // After the deletion the list lacks the project as well, so the same kind of refusal now leads
    // to a new one.
    expect(await listed(title)).toMatchObject([{ description: "雪夜。", sceneCount: 2 }]);
  },
);

it("keeps a new character on the phone until it has its name", async () => {
  const { work, hero } = await written();
  const newcomer = new CharacterModel({ id: newId(), name: NEW_CHARACTER });
  work.change((script) => script.copyWith({ characters: [hero, newcomer] }));
  await work.save();
  await work.refresh();
  // The refresh brings a server script without the newcomer. It must stay on the phone and count
  // as unsent rather than as deleted elsewhere.
  expect(work.isAheadOfServer()).toBe(true);

  work.change((script) => changePart(script, newcomer.id, { name: "苏晴" }));
  await work.save();
  expect((await there(work)).characters).toMatchObject([{ name: "林夏" }, { name: "苏晴" }]);
  expect(work.isAheadOfServer()).toBe(false);

  // Faces are tied on the phone, so nothing of them is missing on the server.
  work.change((script) => changePart(script, hero.id, { faceId: "f1" }));
  await work.save();
  expect(work.isAheadOfServer()).toBe(false);
});

it("lists a script that can't be loaded as before, or with what the list tells", async () => {
  const { work, title } = await written();
  await work.save();
  await keptScripts.load();
  // A second script that the server has but the phone no longer keeps, so there are no earlier
  // details to fall back on.
  const other = await written();
  await other.work.save();
  await keptScripts.remove(other.work.script.id);

  const send = fetch;
  let waiting = 0;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
    // `waiting` is 0 only if the call before has been answered, so this fails as soon as two
    // requests run at once.
    expect(waiting++).toBe(0);
    const response = await send(url, options);
    waiting--;
    // The list itself still arrives. Only the calls for whole scripts fail.
    return String(url).endsWith("/full") ? new Response("", { status: 500 }) : response;
  });
  const names = (await keptScripts.load()).map((script) => script.title);
  // Allows for other scripts in the list, such as those of the tests before.
  expect(names).toEqual(expect.arrayContaining([title, other.title]));
  expect(kept(title)).toMatchObject([{ id: work.script.id, sceneCount: 2 }]);
  // No count can be known from the list alone, so the entry is marked instead of showing wrong
  // numbers.
  expect(kept(other.title)).toMatchObject([{ id: other.work.script.id, isUncounted: true }]);
});

it("lets nobody else read or write a record", async () => {
  const { work, episode } = await written();
  await work.save();
  // The names are spelled like the server's fields, so the bodies below can use them directly.
  const [project_id, episode_id, sceneId] = [work.script, episode, episode.scenes[0]!].map(
    ({ id }) => serverIdOf(id),
  );
  // Switches to a different account, while all the ids belong to records of the first one.
  await server.signIn(1);
  const calls = [
    ["GET", `projects/${project_id}`, undefined],
    ["PUT", `projects/${project_id}`, {}],
    ["POST", `projects/${project_id}/dialog-history`, []],
    ["POST", "characters/", { project_id }],
    ["POST", "episodes/", { project_id }],
    ["PUT", `episodes/${episode_id}`, {}],
    ["POST", "scenes/", { episode_id }],
    ["PUT", `scenes/${sceneId}`, {}],
  ] as const;
  // The expected message says that the record doesn't exist, not that access is denied. `toThrow`
  // with a string looks for it anywhere in the message.
  for (const [method, path, body] of calls)
    await expect(request(method, `/api/v1/${path}`, { body })).rejects.toThrow("不存在");
});
