/*
 * These tests drive a `FollowListController` against the test server and check how its lists,
 * totals and toasts react. Before each test a person signs in, and a page opens on the followed
 * people and has loaded them. Changes then arrive through the page's own methods or straight
 * through the API, as from elsewhere in the app.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { SAMPLE_PEOPLE } from "../../../../server/sample/people";
import { follows } from "../../../api/follow";
import { updateFollowedRemarkName } from "../../../api/peopleLists";
import { useTestServer } from "../../../api/testServer";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { FOLLOW_TABS, FollowListController } from "./FollowListController";

const server = useTestServer();
const [, chen, , zhou] = SAMPLE_PEOPLE;
let page: FollowListController;
const told = vi.spyOn(CustomSnackBar, "showCenterToast").mockReturnValue();

beforeEach(async () => {
  await server.signIn(0);
  page = new FollowListController(FOLLOW_TABS.following);
  page.onOpen();
  // `onOpen` hands back no promise, so this waits for the first page. The total is set before the
  // people arrive, so the tests may read it from here on.
  await vi.waitFor(() => expect(page.following.has(chen.id)).toBe(true));
});
afterEach(() => {
  page.scope.end();
  told.mockClear();
});

/**
 * Looks the person up on each call, because a rename or a reload may replace the row.
 */
const row = (id: string) => page.following.people.items.find((person) => person.id === id)!;

it("counts a person followed elsewhere at once, and lists them once it is loaded again", async () => {
  const total = page.following.total!;
  const isSuggested = () => page.suggestions.list.items.some(({ id }) => id === zhou.id);
  await vi.waitFor(() => expect(isSuggested()).toBe(true));
  page.select(FOLLOW_TABS.fans);
  // The total goes up, down and up again, which leaves it one higher, although this person's row
  // is not loaded in the meantime.
  for (const on of [true, false, true]) await follows.set(zhou.id, on, { eventName: "follow" });
  expect(page.following.total).toBe(total + 1);
  page.select(FOLLOW_TABS.following);
  await vi.waitFor(() => expect(page.following.has(zhou.id)).toBe(true));
  expect(page.following.total).toBe(total + 1);
  await vi.waitFor(() => expect(isSuggested()).toBe(false));
});

it("finds people by their name, remark or signature, ignoring case", async () => {
  await page.rename(row(chen.id), "Old CHEN 👩‍👩‍👧‍👧👩‍👩‍👧‍👧👩‍👩‍👧‍👧");
  expect(told.mock.lastCall).toEqual(["备注名已更新"]);
  for (const keyword of [" old chen", chen.name, chen.bio.slice(2, 6)]) {
    page.following.search(keyword);
    const matching = page.following.matching(page.following.people.items);
    expect(matching.map(({ id }) => id)).toEqual([chen.id]);
  }
});

it("keeps a new remark over the one that the server still has", async () => {
  await page.rename(row(chen.id), "老陈");
  // Bypasses the page, so the server holds the former remark when the fans are loaded for the
  // first time.
  await updateFollowedRemarkName(chen.id, "旧名");
  page.select(FOLLOW_TABS.fans);
  const fan = () => page.fans.people.items.find(({ id }) => id === chen.id);
  await vi.waitFor(() => expect(fan()).toMatchObject({ remarkName: "老陈" }));
});

it("removes a person from the list after an unfollow, but not if that has failed", async () => {
  const total = page.following.total!;
  await server.fail({ path: "/api/v1/user/followed", status: 500, times: 1 });
  await page.toggleFollow(row(chen.id));
  expect([told.mock.lastCall, page.following.total]).toEqual([["取消关注失败，请重试"], total]);

  // Both taps come before the first request has ended. The second must do nothing, or the total
  // could differ from `total - 1`.
  const taps = [page.toggleFollow(row(chen.id)), page.toggleFollow(row(chen.id))];
  await Promise.all(taps);
  expect(told.mock.lastCall).toEqual(["已取消关注"]);
  expect([page.following.has(chen.id), page.following.total]).toEqual([false, total - 1]);
});
