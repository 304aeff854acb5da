/*
 * Drives a `PagedList` through refreshing, paging, failures and local edits, with a fetch function
 * whose requests stay pending until a test answers or fails them. Each list call records its
 * request at once, so a test can settle requests in whichever order it needs, even after newer
 * ones have started. The request log and the list are shared variables, rebuilt before each test.
 * A few tests use their own list with an instant answer, where many pages are needed.
 */
import { autorun } from "mobx";
import { beforeEach, expect, test } from "vitest";
import { PagedList, pageOfSize, pageOfTotal, type Page } from "./PagedList";

interface Post {
  id: number;
  text?: string;
}

/**
 * In the order of asking, so an index picks out an older request that a newer one has overtaken.
 */
let requests: { page: number; answer(ids: number[], hasMore?: boolean): void; fail(): void }[];
let posts: PagedList<Post>;

beforeEach(() => {
  requests = [];
  posts = new PagedList<Post>(
    (page) =>
      new Promise<Page<Post>>((resolve, reject) => {
        requests.push({
          page,
          answer: (ids, hasMore = true) => resolve({ items: ids.map((id) => ({ id })), hasMore }),
          fail: () => reject(new Error("offline")),
        });
      }),
  );
});

const shown = () => posts.items.map((post) => post.id);
/**
 * A timer fires only after the pending promise callbacks have run. Needed where the call's own
 * promise can't be awaited yet, or isn't at hand.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));
const newest = () => requests.at(-1)!;

async function showFirstPage(ids: number[]) {
  const done = posts.refresh();
  newest().answer(ids);
  await done;
}

test("overlapping calls for the next page make one request, repeats show once", async () => {
  await showFirstPage([1, 2]);
  const calls = [posts.loadMore(), posts.loadMore()];
  expect(posts.canLoadMore).toBe(false);
  // 2 is already shown and the second 3 repeats within the answer, so only one item is added.
  newest().answer([2, 3, 3], false);
  await Promise.all(calls);

  expect(requests.map((request) => request.page)).toEqual([1, 2]);
  expect(shown()).toEqual([1, 2, 3]);
  expect(posts.canLoadMore).toBe(false);
});

test("catching up leaves the list as long as it was, and brings nothing back that was removed", async () => {
  await showFirstPage([6, 5, 4]);
  const more = posts.loadMore();
  newest().answer([3, 2, 1], false);
  await more;

  const failed = posts.catchUp();
  newest().fail();
  await failed;
  // Still a catch-up, since a failure leaves the wish to keep the place as it was.
  const caughtUp = posts.retry();
  posts.remove(6);
  // The answer ends with 4, so 3, 2 and 1 are kept after it. 5 stood before 4 and is missing from
  // the answer, so it goes. 6 is in the answer, but the removal is made again.
  newest().answer([7, 6, 4]);
  await caughtUp;
  expect([posts.hasEnded, shown()]).toEqual([true, [7, 4, 3, 2, 1]]);

  const later = posts.catchUp();
  // 8 isn't in the list, so there may be a gap between old and new items. The answer replaces
  // everything, and paging starts over.
  newest().answer([10, 9, 8]);
  await later;
  expect([posts.hasEnded, shown()]).toEqual([false, [10, 9, 8]]);
});

test("no item moves while the user reads further down, until the list is at its top again", async () => {
  await showFirstPage([3, 2, 1]);
  posts.update(2, (post) => ({ ...post, text: "old" }));
  posts.moveTo(300);
  const caughtUp = posts.catchUp();
  // While the user reads, shown items are only swapped for their fresh versions: 2 loses its text,
  // 4 is held back, and 3 stays although the answer lacks it.
  newest().answer([4, 2, 1]);
  await caughtUp;
  expect(posts.items).toEqual([{ id: 3 }, { id: 2 }, { id: 1 }]);

  // Reaching the top starts another catch-up by itself, which is the request answered next.
  posts.moveTo(0);
  newest().answer([4, 2, 1]);
  await settle();
  expect(shown()).toEqual([4, 2, 1]);
});

test("a refresh overtakes a next page, whose late answer changes nothing", async () => {
  await showFirstPage([1, 2]);
  const more = posts.loadMore();
  const refreshed = posts.refresh();
  requests[1]!.answer([3, 4]);
  // `more` can't be awaited here: once overtaken, it waits for the refresh, which has no answer
  // yet.
  await settle();
  expect([posts.state, shown()]).toEqual(["refreshing", [1, 2]]);

  requests[2]!.answer([9, 1]);
  await Promise.all([more, refreshed]);
  expect([posts.state, shown()]).toEqual(["ready", [9, 1]]);
});

test("a restart empties the list, and the former filter's answer or failure is ignored", async () => {
  await showFirstPage([1]);
  void posts.refresh();
  void posts.restart();
  expect([posts.isLoading, shown()]).toEqual([true, []]);
  const restarted = posts.restart();
  requests[3]!.answer([5]);
  requests[1]!.answer([1]);
  requests[2]!.fail();
  await restarted;
  await settle();
  expect([posts.state, shown()]).toEqual(["ready", [5]]);
});

test("clearing drops the answer under way", async () => {
  const refreshed = posts.refresh();
  posts.clear();
  newest().answer([1]);
  // Resolves although its answer is dropped, because clearing leaves no newer request to wait for.
  await refreshed;
  expect([posts.state, shown()]).toEqual(["new", []]);
});

test("a failed page keeps what is shown, and paging goes on from there", async () => {
  await showFirstPage([1]);
  const more = posts.loadMore();
  newest().fail();
  await more;
  expect([posts.state, posts.canLoadMore, shown()]).toEqual(["loadMoreFailed", false, [1]]);

  const refreshed = posts.refresh();
  newest().fail();
  await refreshed;
  expect([posts.state, posts.canLoadMore, shown()]).toEqual(["refreshFailed", true, [1]]);

  void posts.loadMore();
  expect(newest().page).toBe(2);
});

test("failed and empty are told apart, and neither holds before an answer", async () => {
  const view = () => [posts.isLoading, posts.hasFailed, posts.isEmpty];
  expect(view()).toEqual([false, false, false]);
  const first = posts.refresh();
  expect(view()).toEqual([true, false, false]);
  newest().fail();
  await first;
  expect(view()).toEqual([false, true, false]);
  const second = posts.retry();
  newest().answer([], false);
  await second;
  expect(view()).toEqual([false, false, true]);
});

test("a view sees each answer as one change", async () => {
  const seen: string[] = [];
  const stop = autorun(() => seen.push(`${posts.state} ${posts.items.length}`));
  await showFirstPage([1, 2]);
  posts.remove(1);
  stop();
  // The answer sets the items and the state in one MobX action, so no "refreshing 2" comes
  // between.
  expect(seen).toEqual(["new 0", "refreshing 0", "ready 2", "ready 1"]);
});

test("a page of repeats is followed by the next, but not for ever", async () => {
  await showFirstPage([1]);
  const more = posts.loadMore();
  newest().answer([1]);
  // Page 2 brought nothing new, so the same call goes on to page 3. That request must exist before
  // it can be answered.
  await settle();
  newest().answer([2]);
  await more;
  expect([newest().page, shown()]).toEqual([3, [1, 2]]);

  const endless = new PagedList(async () => ({ items: [{ id: 1 }], hasMore: true }));
  await endless.refresh();
  // Asks for pages 2 to 6, five in a row without a new item, and then counts the list as complete.
  await endless.loadMore();
  expect([endless.state, endless.canLoadMore]).toEqual(["ready", false]);
});

test("an endless list may show an item again, but not soon", async () => {
  let next = 0;
  const endless = new PagedList(async () => {
    // The ids run 1, 2, 3, 4, 0, 1 and so on across pages, so four others lie between two showings
    // of an id, enough for a `repeatsAfter` of 3.
    const items = [1, 2, 3, 4].map((step) => ({ id: (next + step) % 5 }));
    next += 4;
    return { items, hasMore: true, repeatsAfter: 3 };
  });
  await endless.refresh();
  for (let page = 2; page < 9; page++) await endless.loadMore();
  const ids = endless.items.map(({ id }) => id);
  expect(ids.length).toBeGreaterThan(15);
  for (const [place, id] of ids.entries())
    expect(ids.slice(Math.max(0, place - 3), place)).not.toContain(id);
});

test("local changes outlive a refresh that was asked for before them", async () => {
  await showFirstPage([1, 2]);
  const refreshed = posts.refresh();
  posts.remove(1);
  posts.insert({ id: 7 });
  posts.update(2, (post) => ({ ...post, text: "edited" }));
  newest().answer([1, 2, 3]);
  await refreshed;
  expect(posts.items).toEqual([{ id: 7 }, { id: 2, text: "edited" }, { id: 3 }]);
});

test("after a removal nothing is skipped, and the removed item stays away until a refresh", async () => {
  await showFirstPage([1, 2, 3]);
  posts.remove(2);
  const more = posts.loadMore();
  // One of three items is gone, so the item that began page 2 has moved up into page 1, which is
  // asked for again.
  expect(newest().page).toBe(1);
  newest().answer([1, 2, 3, 4]);
  await more;
  expect(shown()).toEqual([1, 3, 4]);

  void posts.loadMore();
  // The removal was covered by the last request and doesn't send paging back twice.
  expect(newest().page).toBe(2);

  await showFirstPage([1, 2]);
  expect(shown()).toEqual([1, 2]);
});

test("no item is skipped when more than a page was removed", async () => {
  await showFirstPage([1, 2, 3]);
  const more = posts.loadMore();
  newest().answer([4, 5, 6]);
  await more;
  for (const id of [1, 2, 4, 5]) posts.remove(id);
  void posts.loadMore();
  // Two items and four removals over two pages give a page size of 3. Four removals reach back
  // over two pages, so 2 + 1 - 2 = 1.
  expect(newest().page).toBe(1);
});

test("kept items show until the first page, and never replace it", async () => {
  posts.preview([{ id: 1 }]);
  const refreshed = posts.refresh();
  // Loading counts only while there is nothing to show.
  expect([posts.isLoading, shown()]).toEqual([false, [1]]);
  newest().answer([2]);
  await refreshed;
  posts.preview([{ id: 1 }]);
  expect(shown()).toEqual([2]);
});

test.each([
  [pageOfTotal([1, 2], { page: 2, size: 2, total: 4 }), false],
  [pageOfTotal([1, 2], { page: 1, size: 2, total: 3 }), true],
  [pageOfTotal([1, 2], { page: 1, size: 2, total: undefined }), true],
  [pageOfSize([1], 2), false],
])("the end is known without a flag (%o)", (page, hasMore) => {
  expect(page.hasMore).toBe(hasMore);
});
