import { autorun } from "mobx";
import { beforeEach, expect, test } from "vitest";
import { Toggle } from "./Toggle";

let requests: { on: boolean; answer(on: boolean): void; fail(): void }[];
let likes: Toggle;

beforeEach(() => {
  requests = [];
  likes = new Toggle(
    (_id, on) =>
      new Promise<boolean>((resolve, reject) => {
        requests.push({ on, answer: resolve, fail: () => reject(new Error("offline")) });
      }),
  );
});

const settle = () => new Promise((resolve) => setTimeout(resolve));
const sent = () => requests.map((request) => request.on);

test("shows at once and counts once, also on a record loaded after the change", async () => {
  const done = likes.flip("a", false);
  expect([likes.isOn("a", false), likes.count("a", false, 10)]).toEqual([true, 11]);
  requests[0]!.answer(true);
  expect(await done).toBe(true);
  expect([likes.count("a", false, 10), likes.count("a", true, 11)]).toEqual([11, 11]);
});

test("views of the same id follow", async () => {
  const seen: number[] = [];
  const stop = autorun(() => seen.push(likes.count("a", false, 10)));
  const done = likes.flip("a", false);
  requests[0]!.fail();
  await expect(done).rejects.toThrow("offline");
  stop();
  expect(seen).toEqual([10, 11, 10]);
});

test("the server's answer decides", async () => {
  const done = likes.flip("a", false);
  requests[0]!.answer(false);
  expect(await done).toBe(false);
  expect([sent(), likes.count("a", false, 10)]).toEqual([[true], 10]);
});

test.each([
  { taps: 2, follows: [false] },
  { taps: 3, follows: [] },
  { taps: 4, follows: [false] },
])("$taps quick taps send one request at a time, then only the last wish", async (example) => {
  const taps = Array.from({ length: example.taps }, () => likes.flip("a", false));
  expect(sent()).toEqual([true]);
  requests[0]!.answer(true);
  await settle();
  expect(sent()).toEqual([true, ...example.follows]);
  requests[1]?.answer(false);
  await Promise.all(taps);
  expect(likes.isOn("a", false)).toBe(example.taps % 2 === 1);
});

test("a failure goes back to what the server last confirmed, and is told once", async () => {
  const taps = [likes.flip("a", false), likes.flip("a", false)];
  requests[0]!.answer(true);
  await settle();
  requests[1]!.fail();
  const results = await Promise.allSettled(taps);
  expect(results.map((result) => result.status)).toEqual(["rejected", "fulfilled"]);
  expect(likes.isOn("a", false)).toBe(true);

  void likes.flip("a", false);
  expect(sent()).toEqual([true, false, false]);
});

test("after a change of account an old answer marks nothing and no old wish is sent", async () => {
  const taps = [likes.flip("a", false), likes.flip("a", false)];
  likes.clear();
  const next = likes.flip("a", false);
  requests[0]!.answer(true);
  await Promise.all(taps);
  requests[1]!.answer(false);
  await next;
  expect([sent(), likes.isOn("a", false)]).toEqual([[true, true], false]);
});
