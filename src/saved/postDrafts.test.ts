// oxlint-disable-next-line import/no-unassigned-import
import "fake-indexeddb/auto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { files } from "../platform/files";
import { GStorage } from "../storage/GStorage";
import { postDrafts } from "./postDrafts";

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  await GStorage.init().catch(() => {});
  await GStorage.localCache.clear();
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const titles = () => postDrafts.latestFirst().map((draft) => draft.title);

test("drafts saved in the same millisecond are two, and one saved again stays one", async () => {
  const [first] = await Promise.all(["一", "二"].map((title) => postDrafts.save({ title })));
  expect(titles()).toEqual(["二", "一"]);
  const { created_at } = postDrafts.latestFirst()[1]!;

  vi.setSystemTime(Date.now() + 1000);
  await postDrafts.save({ title: "一改" }, first);
  expect(titles()).toEqual(["一改", "二"]);
  const [changed] = postDrafts.latestFirst();
  expect(changed).toMatchObject({ id: first, created_at });
  expect(changed?.updated_at).not.toBe(created_at);

  await postDrafts.delete(first!);
  expect(titles()).toEqual(["二"]);
});

test("a draft's temporary files are kept as long as the draft", async () => {
  await files.temporary.write("camera/1.mp4", "video");
  const video = { type: "video", file_path: "/temporary/camera/1.mp4" };
  const lost = { type: "image", file_path: "/temporary/lost.png" };
  const remote = { type: "image", file_path: "https://example.com/temporary/1.png" };
  const id = await postDrafts.save({ media_items: [video, lost, remote] });

  const [kept, ...others] = postDrafts.latestFirst()[0]!.media_items;
  expect(others).toEqual([lost, remote]);
  const path = String(kept?.["file_path"]).replace("/documents/", "");
  expect(await (await files.documents.read(path))?.text()).toBe("video");

  await postDrafts.delete(id);
  expect(await files.documents.list()).toEqual([]);
});

test("the later save wins, however long the files of the earlier one take", async () => {
  const id = await postDrafts.save({ title: "旧" });
  vi.spyOn(files.temporary, "read").mockImplementationOnce(async () => {
    await new Promise((resolve) => setTimeout(resolve, 20));
    return undefined;
  });
  await Promise.all([
    postDrafts.save({ title: "先", cover_url: "/temporary/slow.png" }, id),
    postDrafts.save({ title: "后" }, id),
  ]);
  expect(titles()).toEqual(["后"]);
});
