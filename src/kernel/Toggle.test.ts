/*
 * Runs `Toggle` against a server that the tests play by hand. Sending puts an entry into
 * `requests` and returns a promise that stays open until a test calls `answer` or `fail` on that
 * entry, so the order of taps and answers is exact. The marks live in the observable set `liked`,
 * which all tests share and `beforeEach` empties.
 */
import { autorun, observable, runInAction } from "mobx";
import { beforeEach, expect, test } from "vitest";
import { type News, Toggle } from "./Toggle";

let requests: { on: boolean; answer(on: boolean): void; fail(): void }[];
let likes: Toggle;

const liked = observable.set<string>();
/**
 * One action for the whole list, so observers run once per call and not once per id.
 */
const take = (news: News) =>
  runInAction(() => news.forEach(([id, isOn]) => (isOn ? liked.add(id) : liked.delete(id))));

beforeEach(() => {
  requests = [];
  liked.clear();
  likes = new Toggle(
    { has: (id) => liked.has(id), take },
    (_id, on) =>
      new Promise<boolean>((resolve, reject) => {
        requests.push({ on, answer: resolve, fail: () => reject(new Error("offline")) });
      }),
  );
});

/**
 * A timer fires only after all waiting promise callbacks, so by then `Toggle` has handled the
 * answer and sent any follow-up.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));
const sent = () => requests.map((request) => request.on);

test("shows at once and counts once, also on a record loaded after the change", async () => {
  const done = likes.flip("a");
  expect([likes.isOn("a"), likes.count("a", false, 10)]).toEqual([true, 11]);
  requests[0]!.answer(true);
  expect(await done).toBe(true);
  // A record from before the change gives 10 + 1 - 0, one from after it gives 11 + 1 - 1.
  expect([likes.count("a", false, 10), likes.count("a", true, 11)]).toEqual([11, 11]);
});

test("views of the same id follow", async () => {
  const seen: number[] = [];
  // `autorun` runs at once, which gives the first 10. The tap then gives 11 and the failure 10
  // again.
  const stop = autorun(() => seen.push(likes.count("a", false, 10)));
  const done = likes.flip("a");
  requests[0]!.fail();
  await expect(done).rejects.toThrow("offline");
  stop();
  expect(seen).toEqual([10, 11, 10]);
});

test("the server's answer decides", async () => {
  const done = likes.flip("a");
  requests[0]!.answer(false);
  expect(await done).toBe(false);
  expect([sent(), likes.count("a", false, 10)]).toEqual([[true], 10]);
});

test.each([
  { taps: 2, follows: [false] },
  { taps: 3, follows: [] },
  { taps: 4, follows: [false] },
])("$taps quick taps send one request at a time, then only the last wish", async (example) => {
  // Two taps end at off, which differs from the `true` that was sent, so one request follows.
  // Three end at on, as sent, so none does.
  const taps = Array.from({ length: example.taps }, () => likes.flip("a"));
  expect(sent()).toEqual([true]);
  requests[0]!.answer(true);
  await settle();
  expect(sent()).toEqual([true, ...example.follows]);
  requests[1]?.answer(false);
  await Promise.all(taps);
  expect(likes.isOn("a")).toBe(example.taps % 2 === 1);
});

test("a failure goes back to what the server last confirmed, and is told once", async () => {
  const taps = [likes.flip("a"), likes.flip("a")];
  requests[0]!.answer(true);
  await settle();
  requests[1]!.fail();
  const results = await Promise.allSettled(taps);
  // The first call carries the request's error. The second catches it and gives the current mark.
  expect(results.map((result) => result.status)).toEqual(["rejected", "fulfilled"]);
  expect(likes.isOn("a")).toBe(true);

  // The failed round is over, so this tap sends at once, and sends `false` because the mark went
  // back to on.
  void likes.flip("a");
  expect(sent()).toEqual([true, false, false]);
});

test("after a change of account an old answer marks nothing and no old wish is sent", async () => {
  const taps = [likes.flip("a"), likes.flip("a")];
  likes.clear();
  liked.clear();
  const next = likes.flip("a");
  requests[0]!.answer(true);
  await Promise.all(taps);
  requests[1]!.answer(false);
  await next;
  expect([sent(), likes.isOn("a")]).toEqual([[true, true], false]);
});

test("what the server tells counts, unless the mark was changed since it was asked", async () => {
  // These are questions 1 and 2, and `late` is 3.
  const [early, gone] = [likes.ask(), likes.ask()];
  const done = likes.flip("a");
  const late = likes.ask();
  early([
    ["a", false],
    ["b", true],
    ["c", undefined],
  ]);
  requests[0]!.answer(true);
  await done;
  // The change was settled when the counter stood at 3, so answer 3 isn't newer and "a" stays. The
  // next question is 4, and its answer counts.
  late([["a", false]]);
  expect([...liked].toSorted()).toEqual(["a", "b"]);

  likes.ask()([["a", false]]);
  likes.clear();
  // "c" was never changed; it is ignored only because `clear` began a new session.
  gone([["c", true]]);
  expect([...liked]).toEqual(["b"]);
});
