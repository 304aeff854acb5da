/*
 * Tests the copies that the phone keeps of picked pictures: which are dropped when there are too
 * many, which outlast a sign-out, and what becomes of one when its picture is removed. `become`
 * switches accounts by changing the session's owner, which also decides the folder of the next
 * copy. Each test begins as the same account, with an empty cache and folder. Some deletions run
 * in the background, so the tests poll for their effect.
 */
import "fake-indexeddb/auto";
import { runInAction } from "mobx";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { session } from "../api/Session";
import { files } from "../platform/files";
import { GStorage } from "../storage/GStorage";
import { FileUpload } from "./FileUpload";
import { ownCopies } from "./ownCopies";

const FOLDER = "/documents/references";
const PICTURE = new File(["a"], "a.png");

// Ties the check to the session's owner, so that `pathOf` follows each switch of account.
vi.mock(import("../api/isMe"), () => ({ isMe: (id) => id === session.ownerId }));
const become = (id: string | undefined) => runInAction(() => (session.ownerId = id));
const addressOf = (name: string) => `https://storage.test/uploads/${session.ownerId}/${name}`;
const isThere = async (path: string) => (await files.read(path)) !== undefined;

beforeAll(() => GStorage.init());
beforeEach(async () => {
  become("lin");
  await GStorage.localCache.clear();
  await files.delete(FOLDER);
});

async function keepMany(count: number): Promise<void> {
  for (let index = 0; index < count; index++) await ownCopies.keep(PICTURE);
}

it("drops the oldest copies, with their notes, but none that an unfinished form names", async () => {
  const byPath = await ownCopies.keep(PICTURE);
  const byAddress = await ownCopies.keepUploaded(PICTURE, addressOf("b.png"));
  // The form names one copy by its path and the other by the address of its upload. Either is
  // enough to keep a copy.
  await GStorage.localCache.put("form", { pictures: [byPath, addressOf("b.png")] });
  const [forgotten, latest] = [await ownCopies.keep(PICTURE), "https://storage.test/latest.png"];
  await ownCopies.noteFor("https://storage.test/work.png", [forgotten]);
  // Copies are ranked by their `lastModified` time, in milliseconds. The pause makes those above
  // clearly older than the ones that follow.
  await new Promise((done) => setTimeout(done, 5));
  await keepMany(59);
  await ownCopies.noteFor(latest, [await ownCopies.keep(PICTURE)]);

  // Of 61 unnamed copies, the oldest goes and 60 stay. The two that the form names and the note
  // for the latest work make 63; the note for the other work goes with its only copy.
  await vi.waitFor(async () => expect(await ownCopies.list()).toHaveLength(63));
  expect(await ownCopies.usedFor("https://storage.test/work.png")).toEqual([]);
  expect(await ownCopies.usedFor(latest)).toHaveLength(1);
  expect(await Promise.all([byPath, byAddress, forgotten].map(isThere))).toEqual([
    true,
    true,
    false,
  ]);
});

it("deletes an account's copies when it signs out, and leaves those of others", async () => {
  become(undefined);
  const begunAsGuest = await ownCopies.keep(PICTURE);
  const adopted = await ownCopies.keep(PICTURE);
  // The cache now mentions this guest copy, as an unfinished form would, so clearing the guests'
  // copies has to spare it.
  await GStorage.localCache.put("form of chen", adopted);
  become("lin");
  const own = await ownCopies.keep(PICTURE);
  become("chen");
  const others = await ownCopies.keep(PICTURE);

  // Empties the account's own folder and then drops the guests' copies that nothing names. The
  // folder of the other account isn't touched.
  await ownCopies.forget("lin");
  expect(await Promise.all([own, begunAsGuest, adopted, others].map(isThere))).toEqual([
    false,
    false,
    true,
    true,
  ]);
});

it("deletes the copy of a removed picture at once, unless a run has taken it", async () => {
  const copies = await Promise.all(
    ["unused.png", "used.png"].map(async (name) => {
      const path = await ownCopies.keepUploaded(PICTURE, addressOf(name));
      const upload = new FileUpload(addressOf(name));
      // After `release`, the upload counts as taken by a run, and `remove` must leave its copy
      // alone.
      if (name === "used.png") upload.release();
      upload.remove();
      return path;
    }),
  );
  // Waiting for the first copy to go also gives a mistaken deletion of the second one time to
  // show.
  await vi.waitFor(async () => expect(await isThere(copies[0]!)).toBe(false));
  expect(await isThere(copies[1]!)).toBe(true);
});

it("deletes the copy of a picture that is removed before it has arrived", async () => {
  const upload = new FileUpload(PICTURE);
  // Sending fails for want of a sign-in, but the copy has been kept by then, and `place` tells its
  // path.
  await expect(upload.send()).rejects.toThrow("用户未登录");
  const copy = upload.place!;
  expect(await isThere(copy)).toBe(true);
  upload.remove();
  await vi.waitFor(async () => expect(await isThere(copy)).toBe(false));
});

it("finds what an older version has kept", async () => {
  const [copy, work] = [`${FOLDER}/a.png`, "https://storage.test/work.png"];
  // Older copies and notes lie directly in the shared folder, not in one for the account. They are
  // found there by their file name when the account's folder has no match.
  await files.write(copy, PICTURE);
  await files.write(`${FOLDER}/work.png.json`, JSON.stringify([copy]));
  expect(await ownCopies.usedFor(work)).toEqual([copy]);

  const upload = new FileUpload(addressOf("a.png"));
  expect(await upload.findAgain()).toBe(true);
  upload.release();
  expect(upload.place).toBe(copy);
});
