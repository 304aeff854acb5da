import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { beforeEach, expect, it, vi } from "vitest";
import type { ScriptModel } from "../api/scripts/ScriptModel";

beforeEach(() => {
  vi.stubGlobal("indexedDB", new IDBFactory());
  return () => vi.unstubAllGlobals();
});

async function openTab() {
  vi.resetModules();
  const { GStorage } = await import("../storage/GStorage");
  await GStorage.init();
  const { scriptCopies } = await import("./scriptCopies");
  const { ScriptModel } = await import("../api/scripts/ScriptModel");
  const { RecordReader } = await import("../kernel/RecordReader");
  const { changePart } = await import("./changePart");
  const rename = (script: ScriptModel, id: string, title: string) =>
    changePart(script, id, { title });
  const begin = () => ScriptModel.fromMap(new RecordReader(DRAMA));
  return { projects: GStorage.projects, copies: scriptCopies, begin, rename };
}

const DRAMA = {
  id: "s1",
  title: "钟楼",
  episodes: ["来信", "回信", "灯灭"].map((title, index) => ({
    id: `e${index + 1}`,
    episode_number: index + 1,
    title,
    scenes: [{ id: `c${index + 1}`, location: "旧宅", shots: [{ shot_number: 1 }] }],
  })),
  dialogHistory: [{ id: "m1", content: "写一个雨夜", messageType: "MessageType.assistant" }],
};

const titlesIn = (script?: ScriptModel) => script?.episodes.map(({ title }) => title);

it("writes only the changed episode, and reads the whole script back", async () => {
  const { projects, copies, begin, rename } = await openTab();
  const script = begin();
  const copy = { script, known: { script, revision: 3 } };
  const first = await copies.keep(copy, copy, "u1");
  const before = projects.keys();
  const changed = { ...first, script: rename(script, "e2", "归来") };
  await copies.keep(changed, first, "u1");
  expect(projects.keys().filter((key) => !before.includes(key))).toHaveLength(2);
  expect(copies.unsaved("u1")).toMatchObject([{ id: "s1", title: "钟楼", sceneCount: 3 }]);

  const again = await openTab();
  const { script: mine, known } = (await again.copies.read("s1", "u1"))!;
  expect(titlesIn(mine)).toEqual(["来信", "归来", "灯灭"]);
  expect(titlesIn(known.script)).toEqual(["来信", "回信", "灯灭"]);
  expect(mine.toMap()).toEqual(changed.script.toMap());
  expect(mine.episodes[0]).toBe(known.script.episodes[0]);

  await again.copies.delete("s1", "u1");
  expect(again.projects.keys()).toEqual([]);
});

it("merges what two tabs store at the same time", async () => {
  const [one, other] = [await openTab(), await openTab()];
  const script = one.begin();
  const copy = { script, known: { script, revision: 3 } };
  await one.copies.keep(copy, copy, undefined);
  await vi.waitFor(async () => expect(await other.copies.read("s1", undefined)).toBeDefined());

  let mine = (await one.copies.read("s1", undefined))!;
  let theirs = (await other.copies.read("s1", undefined))!;
  for (const title of ["雨夜", "雪夜", "雾夜"])
    [mine, theirs] = await Promise.all([
      one.copies.keep({ ...mine, script: one.rename(mine.script, "e1", title) }, mine, undefined),
      other.copies.keep(
        { ...theirs, script: other.rename(theirs.script, "e3", title) },
        theirs,
        undefined,
      ),
    ]);
  const kept = await (await openTab()).copies.read("s1", undefined);
  expect(titlesIn(kept?.script)).toEqual(["雾夜", "回信", "雾夜"]);
});
