/*
 * Checks the unread counts against a mocked request whose answers are built from `counts`. The
 * cases mix answers, new notices, opened lists and a change of person in different orders, and
 * hold an answer back where an older one has to arrive late.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { ApiError } from "../api/ApiError";
import { MessageHomeSnapshot } from "../api/MessageHomeSnapshot";
import { getMessageHome } from "../api/messages";
import { onServersReturn } from "../platform/serversReturn";
import { UnreadNotices } from "./unreadNotices";

vi.mock("../api/messages", () => ({ getMessageHome: vi.fn() }));
vi.mock("../platform/serversReturn", () => ({ onServersReturn: vi.fn() }));
// Loading the tested module already registers a listener on the session, so the mock needs
// `onPersonChange` too.
vi.mock("../api/Session", () => ({ session: { isAuthenticated: true, onPersonChange: () => {} } }));

const LIKES = [0, 1, 4];
const COMMENTS = [3, 5];

let unread: UnreadNotices;
let counts: Record<string, unknown>;
beforeEach(() => {
  counts = { post_like: 2, comment_like: 1, comment_post: 3 };
  // `counts` is read at the time of each request, so a case changes the server's next answer by
  // assigning a new object.
  vi.mocked(getMessageHome).mockImplementation(async () => new MessageHomeSnapshot(counts));
  unread = new UnreadNotices();
});

const news = (messageType: number, title = "") => ({ messageType, title });
const shown = () => [unread.countOf(LIKES), unread.countOf(COMMENTS), unread.total];
const fail = () => Promise.reject(new Error("offline"));

/** Wraps an answer, which comes only after `release` is called. */
function heldBack<T>(answer: () => T) {
  // The promise runs its executor at once, so `release` is set before it is returned.
  let release!: () => void;
  const released = new Promise<void>((resolve) => (release = resolve));
  return { call: () => released.then(answer), release };
}

it("asks again once the server is back", async () => {
  vi.mocked(getMessageHome).mockRejectedValueOnce(new ApiError("busy", 503));
  await unread.refresh();
  expect(unread.total).toBe(0);
  // The mock never calls back, so the case takes the registered function and runs it itself.
  const [retry] = vi.mocked(onServersReturn).mock.lastCall!;
  retry();
  // `retry` returns nothing to await, hence the polling.
  await vi.waitFor(() => expect(unread.total).toBe(6));
});

it("counts each new notice at once, in the list to which it belongs", async () => {
  await unread.refresh();
  expect(shown()).toEqual([3, 3, 6]);
  // From here on requests fail, so the numbers come from `hear` alone: likes 3 + 1, comments 3 +
  // 2, and type 6 only adds to the total, 6 + 4 = 10.
  vi.mocked(getMessageHome).mockImplementation(fail);
  for (const type of [4, 5, 5, 6]) unread.hear(news(type));
  // A direct message, and a frame that tells no type.
  for (const type of [15, -1]) unread.hear(news(type));
  expect(shown()).toEqual([4, 5, 10]);
  await unread.refresh();
  expect(shown()).toEqual([4, 5, 10]);
});

it("counts a notice only once if it comes during a refresh", async () => {
  const old = new MessageHomeSnapshot(counts);
  const { call, release } = heldBack(() => old);
  vi.mocked(getMessageHome).mockImplementationOnce(call);
  const refreshed = unread.refresh();
  // The held answer still has two post likes. `hear` makes the running refresh drop it and ask
  // again, which gives 3 + 1 = 4.
  counts = { ...counts, post_like: 3 };
  unread.hear(news(0));
  release();
  await refreshed;
  expect(unread.countOf(LIKES)).toBe(4);
});

it("shows a list as read once it opens, whatever an older answer says", async () => {
  await unread.refresh();
  // The server forgets the likes only when the list is released, so the refresh in between still
  // brings 3 of them. They stay hidden because the list is being opened.
  const { call, release } = heldBack(() => (counts = { comment_post: 3 }));
  const read = unread.read(LIKES, call);
  expect(shown()).toEqual([0, 3, 3]);
  await unread.refresh();
  expect(shown()).toEqual([0, 3, 3]);
  release();
  await read;
  expect(shown()).toEqual([0, 3, 3]);
  await unread.refresh();
  unread.hear(news(1));
  expect(unread.countOf(LIKES)).toBe(1);
});

it("counts only new notices after a list was read, though the server goes on counting the others", async () => {
  await unread.refresh();
  // The list opens, but `counts` stays the same, so the next answer still has the 3 comments that
  // were read.
  await unread.read(COMMENTS, async () => []);
  await unread.refresh();
  expect(shown()).toEqual([3, 0, 3]);
  // The server now says 4, of which 3 are known to be read, so 1 is left.
  counts = { ...counts, comment_post: 4 };
  unread.hear(news(5));
  await unread.refresh();
  expect(shown()).toEqual([3, 1, 4]);
});

it("leaves a list unread that didn't open", async () => {
  await unread.refresh();
  await expect(unread.read(LIKES, fail)).rejects.toThrow("offline");
  expect(shown()).toEqual([3, 3, 6]);
});

it("never shows one person the counts of another", async () => {
  await unread.refresh();
  const { call, release } = heldBack(() => new MessageHomeSnapshot({ post_like: 99 }));
  vi.mocked(getMessageHome).mockImplementationOnce(call);
  const refreshed = unread.refresh();
  // The held answer with 99 belongs to the former person. After `restart` the refresh under way
  // drops it and asks once more, so `refreshed` ends with the new person's single notice.
  counts = { system: 1 };
  unread.restart();
  expect(shown()).toEqual([0, 0, 0]);
  release();
  await refreshed;
  expect(shown()).toEqual([0, 0, 1]);
});

it("keeps the last title when news comes without one", () => {
  unread.hear(news(6, "作品已通过审核"));
  unread.hear(news(6));
  expect(unread.latestOf(6)?.title).toBe("作品已通过审核");
});

it("never counts below zero", async () => {
  // The negative count must not eat into the other types: the total is 0 + 2, not -3 + 2.
  counts = { post_like: -3, system: 2 };
  await unread.refresh();
  expect(shown()).toEqual([0, 0, 2]);
});
