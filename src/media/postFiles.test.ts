import "fake-indexeddb/auto";
import { beforeAll, expect, it, vi } from "vitest";
import { Scope } from "../kernel/Scope";
import { files } from "../platform/files";
import { postDrafts } from "../saved/postDrafts";
import { GStorage } from "../storage/GStorage";
import { postFiles } from "./postFiles";
import { decided } from "../api/testDecision";

vi.mock("./filesInUse", () => ({ filesInUse: { hold: () => () => {}, list: async () => [] } }));
beforeAll(() => GStorage.init());

const keep = (name: string) => postFiles.keep(name, new Blob([name]), new Scope());
const left = async () => (await files.list("/documents")).map((path) => path.split("/").at(-1));

it("deletes only files that no draft names, and none from before the drafts were lost", async () => {
  const [path] = [await keep("named.png"), await keep("dropped.png")];
  const { id } = await postDrafts.save({ media_items: [{ local_file_path: path }] });
  await postFiles.deleteUnused();
  expect(await left()).toEqual(["named.png"]);

  await postDrafts.delete(id, decided());
  await postFiles.deleteUnused();
  expect(await left()).toEqual([]);

  await keep("named elsewhere.png");
  await GStorage.localCache.clear();
  await postFiles.deleteUnused();
  expect(await left()).toEqual(["named elsewhere.png"]);
});
