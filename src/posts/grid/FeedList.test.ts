/*
 * Checks how a FeedList joins the posts kept on the phone with those the server sends, and what it
 * does when the person or city changes or a request fails. The database, the clock and the
 * server's answers are all simulated, and each answer is queued before the call that uses it.
 * Posts are named by single letters, which shown() joins from top to bottom, so "cb" means that c
 * stands above b.
 */
import "fake-indexeddb/auto";
import { beforeAll, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import type { Page } from "../../kernel/PagedList";
import type { Post } from "../Post";
import { GStorage } from "../../storage/GStorage";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { ApiError, NetworkError } from "../../api/ApiError";
import { getPostById } from "../calls/postById";
import { keepCurrent } from "../keepCurrent";
import { FeedList, type FeedSource } from "./FeedList";

// Vitest moves this above the imports, so FeedList gets the mocked getPostById too.
vi.mock("../calls/postById");

const post = (id: string) => ({ id, title: id, likes: 1, publishedAt: new Date(0) }) as Post;
const page = (...ids: string[]): Page<Post> => ({ items: ids.map(post), hasMore: true });
const shown = (list: FeedList) => list.posts.items.map(({ id }) => id).join("");

const fetch = vi.fn<FeedSource["fetch"]>();
const listFrom = (source: Partial<FeedSource> = {}) =>
  new FeedList(() => ({ key: "city_a", fetch, ...source }));

beforeAll(() => GStorage.init());
beforeEach(() => {
  vi.useFakeTimers();
  vi.restoreAllMocks();
  // Also drops queued answers that a test left unused, which the next one would otherwise receive.
  fetch.mockReset();
  void GStorage.localCache.clear();
});

/** Opens a list and leaves its posts on the phone. */
async function visit(...ids: string[]) {
  fetch.mockResolvedValueOnce(page(...ids));
  await listFrom().show();
}

it("shows the last visit's posts at once, and the new ones as they come", async () => {
  await visit("a", "b");
  fetch.mockResolvedValueOnce(page("c", "b"));
  const list = listFrom();
  // Not awaited, so that the next check sees the list before the server's answer is in.
  const arrived = list.show();
  expect(shown(list)).toBe("ab");
  // Storing the posts as text would leave a string here, so this checks that the date is restored.
  expect(list.posts.items[0]?.publishedAt).toEqual(new Date(0));
  await arrived;
  expect(shown(list)).toBe("cb");
});

// Both rows receive c and b after a and b. With no time passed, c joins below as "abc"; after two
// hours (7,200,000 ms) the new page replaces the old one as "cb".
it.each([
  ["posts in no fixed order are recent", { isMixed: true }, 0, "abc"],
  ["they are old", { isMixed: true }, 2 * 60 * 60_000, "cb"],
])("keeps or replaces the shown posts when %s: %j", async (_, source, age, expected) => {
  await visit("a", "b");
  vi.advanceTimersByTime(age);
  fetch.mockResolvedValueOnce(page("c", "b"));
  const list = listFrom(source);
  await list.show();
  expect(shown(list)).toBe(expected);
});

it("puts new posts below what somebody is reading", async () => {
  await visit("a", "b");
  fetch.mockResolvedValueOnce(page("c", "b"));
  const list = listFrom();
  const arrived = list.show();
  // Scrolls down while the request is still running. Without it, the result would be "cb", as in
  // the first test.
  list.moveTo(500);
  await arrived;
  expect(shown(list)).toBe("abc");

  // The joined list has to be stored as well, so the next visit starts with it.
  const next = listFrom();
  void next.show();
  expect(shown(next)).toBe("abc");
});

/** Opens a list, and then another person signs in. Only "b" is loaded again after that. */
async function visitAsAnother() {
  fetch.mockResolvedValueOnce(page("a", "b"));
  // A mixed list keeps recent posts that the new page lacks, so "a" stays in it without having
  // been loaded for the new person.
  const list = listFrom({ isMixed: true });
  await list.show();
  list.changePerson();
  fetch.mockResolvedValueOnce(page("b"));
  await list.show();
  return list;
}
const unconfirmed = (list: FeedList) => list.posts.items.filter((item) => list.isUnconfirmed(item));

it("loads an unconfirmed post anew once the server can be reached, and keeps it for the next visit", async () => {
  const list = await visitAsAnother();
  expect(unconfirmed(list)).toMatchObject([post("a")]);
  // A network failure says nothing about the post, so it must stay unconfirmed; otherwise the
  // second confirm() would have no post to work on.
  vi.mocked(getPostById).mockRejectedValueOnce(new NetworkError("无法连接服务器"));
  await list.confirm(unconfirmed(list)[0]!);
  vi.mocked(getPostById).mockResolvedValueOnce({ ...post("a"), likes: 7 });
  await list.confirm(unconfirmed(list)[0]!);
  expect(unconfirmed(list)).toEqual([]);

  const next = listFrom();
  void next.show();
  // The 7 comes from the reloaded "a", the 1 from the untouched "b".
  expect(next.posts.items.map(({ likes }) => likes)).toEqual([7, 1]);
});

it.each([
  [403, true],
  [404, false],
])(
  "requests a post refused with %i only once, and keeps it in the list: %s",
  async (status, stays) => {
    const list = await visitAsAnother();
    onTestFinished(keepCurrent(() => [list]));
    // Either refusal is a final answer, so the post is no longer unconfirmed. Only 404 removes it,
    // both from the open list and from the stored one.
    vi.mocked(getPostById).mockRejectedValueOnce(new ApiError("无法查看", status, {}));
    await list.confirm(unconfirmed(list)[0]!);
    expect(unconfirmed(list)).toEqual([]);

    const next = listFrom();
    void next.show();
    expect([list, next].map((each) => shown(each).includes("a"))).toEqual([stays, stays]);
  },
);

it("counts all posts as unconfirmed for another person, and ignores an answer for the former one", async () => {
  const list = await visitAsAnother();
  vi.mocked(getPostById).mockResolvedValueOnce({ ...post("a"), likes: 7 });
  const answered = list.confirm(unconfirmed(list)[0]!);
  // The person changes while the answer is on its way, so its 7 likes must not appear, and both
  // posts are unconfirmed again.
  list.changePerson();
  await answered;
  expect(unconfirmed(list).map(({ likes }) => likes)).toEqual([1, 1]);
});

it("keeps everything when a refresh fails, and says so until the next one", async () => {
  const toast = vi.spyOn(CustomSnackBar, "showCenterToast").mockReturnValue();
  await visit("a");
  fetch.mockResolvedValueOnce(page("a"));
  const list = listFrom();
  await list.show();

  fetch.mockRejectedValueOnce(new Error("服务暂时不可用"));
  await list.refresh();
  expect(toast).toHaveBeenCalledWith("加载数据失败：服务暂时不可用");
  // The old post and the failure stand side by side; the successful retry then replaces the one
  // and clears the other.
  expect([shown(list), Boolean(list.failure)]).toEqual(["a", true]);

  fetch.mockResolvedValueOnce(page("b"));
  await list.retry();
  expect([shown(list), list.failure]).toEqual(["b", undefined]);
});

it("never mixes the posts of two cities, on the screen or on the phone", async () => {
  let key = "city_a";
  const list = new FeedList(() => ({ key, fetch }));
  // Lets the test hold back the first city's answer until the list has turned to the second.
  let answerLate!: (answer: Page<Post>) => void;
  fetch.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)));
  void list.show();

  key = "city_b";
  fetch.mockRejectedValueOnce(new Error("offline"));
  await list.turn();
  answerLate(page("a"));
  // Moves the clock by nothing, but lets the pending promises finish, so that the late answer has
  // really been handled.
  await vi.advanceTimersByTimeAsync(0);
  expect(shown(list)).toBe("");

  fetch.mockResolvedValue(page("b"));
  await list.retry();
  expect(shown(list)).toBe("b");
  // The late answer isn't shown, yet it is stored under the key of the city it was requested for.
  expect(GStorage.localCache.get<string>("city_a_guest")).toContain('"a"');
});
