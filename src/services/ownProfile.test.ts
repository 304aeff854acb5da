/*
 * Tests how the stored profile holds up when answers are lost, late or out of date, and when the
 * person changes. Each test starts as the first sample person, a week after the previous one. Most
 * talk to the test server; one replaces `fetch` to decide exactly what the server says. The stored
 * `current` is compared with what the server itself returns, since the two may differ for a while.
 */
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { SAMPLE_PEOPLE } from "../../server/sample/people";
import { postUserInfoChange } from "../api/account";
import { environment } from "../api/environment";
import { updateFollowStatus } from "../api/follow";
import { useTestServer } from "../api/testServer";
import { getUserInfoAll } from "../api/users";
import { changeOwnProfile } from "./changeOwnProfile";
import { ownProfile } from "./ownProfile";

const server = useTestServer({ samples: "people" });
const WEEK_MS = 7 * 24 * 60 * 60_000;

beforeEach(async () => {
  // Lets a week pass, after which a name can be changed again.
  server.pass(WEEK_MS);
  await server.signIn(0);
});

it("shows a change at once, also on what was loaded before it", async () => {
  await ownProfile.refresh();
  // Loaded before the change, so its author still carries the old name, which `signed` has to
  // replace.
  const post = { id: "1", author: await getUserInfoAll() };

  await changeOwnProfile({ name: "晚晴" });
  expect(ownProfile.signed(post).author).toMatchObject({ name: "晚晴", bio: post.author.bio });
  expect(await getUserInfoAll()).toMatchObject({ name: "晚晴", avatarUrl: post.author.avatarUrl });
});

it("changes a name whose answer is lost, and leaves the picture that another device has set", async () => {
  await ownProfile.refresh();
  const avatarUrl = `${environment.apiRootUrl}/media/art/person-2.svg`;
  // Goes straight to the API and past `ownProfile`, whose stored picture is now out of date, as if
  // another device had set it.
  await postUserInfoChange({ avatarUrl });
  // The server makes the change, but the caller sees a failure, so the new name has to be found
  // out by asking again.
  await server.fail({ path: "/api/v1/user/change", lose_answer: true });
  await changeOwnProfile({ name: "林晚" });
  expect(ownProfile.current).toMatchObject({ name: "林晚", avatarUrl });
  expect(await getUserInfoAll()).toMatchObject({ name: "林晚", avatarUrl });
});

it("holds a change over what the server still says, and another device's change over both", async () => {
  const { name, avatarUrl } = await getUserInfoAll();
  const info = { user_id: "7", user_name: name, user_head_url: avatarUrl, sign: "旧" };
  // Builds a new response for each call, because a response body can be read only once.
  const say = (change: object) =>
    vi
      .spyOn(globalThis, "fetch")
      .mockImplementation(async () =>
        Response.json({ user_info: { ...info, ...change }, user_data: { like_count: 0 } }),
      );
  onTestFinished(() => void vi.restoreAllMocks());
  // From here the server repeats the old values, even after it has been sent a change.
  const calls = say({});
  await changeOwnProfile({ bio: "新", avatarUrl: "https://a.test/new" });
  await ownProfile.refresh();
  expect(ownProfile.current).toMatchObject({ bio: "新", avatarUrl: "https://a.test/new" });
  await changeOwnProfile({ name: "晚晴" });
  const change = calls.mock.calls.findLast(([url]) => String(url).endsWith("/user/change"))!;
  // Only the name was changed, yet the request carries the picture too. It has to be the saved
  // one, or the old picture that the server still reports would undo the earlier change.
  expect(JSON.parse(String(change[1]!.body))).toMatchObject({
    user_head_url: "https://a.test/new",
  });

  // Both values now differ from the former ones, so `take` drops the saved bio and picture. When
  // the next answer brings "旧" and the first picture again, they are shown as told. The name never
  // differed from its former value, so "晚晴" still covers it.
  say({ user_bio: "别处", user_head_url: "https://a.test/newer" });
  await ownProfile.refresh();
  say({ user_bio: "旧" });
  await ownProfile.refresh();
  expect(ownProfile.current).toMatchObject({ bio: "旧", avatarUrl, name: "晚晴" });
});

it("keeps a change when an older answer comes late", async () => {
  await server.fail({ path: "/api/v1/user/info/all", delay_ms: 100, times: 1 });
  // Not awaited yet, so that the change overtakes this request.
  const late = ownProfile.refresh();
  await changeOwnProfile({ bio: "海边" });
  await late;
  expect(ownProfile.current?.bio).toBe("海边");
});

it("updates the number of followed people at once, and as the server does", async () => {
  await ownProfile.refresh();
  const { followingCount } = ownProfile.current!;
  // Asked before the follow, so its answer may hold the old number. Counting the follow raises
  // `#latest`, which makes `refresh` drop that answer instead of losing the added one.
  const late = ownProfile.refresh();
  await updateFollowStatus(SAMPLE_PEOPLE[5].id, true, { eventName: "follow" });
  await late;
  expect(ownProfile.current?.followingCount).toBe(followingCount + 1);
  // The server has counted the follow as well. Its number replaces the local one, so the sum stays
  // at one more, not two.
  await ownProfile.refresh();
  expect(ownProfile.current?.followingCount).toBe(followingCount + 1);
});

it("never gives one person the profile of another", async () => {
  await ownProfile.refresh();
  await server.fail({ path: "/api/v1/user/info/all", delay_ms: 100, times: 1 });
  const late = ownProfile.refresh();
  // The first person's request is still under way here, and its answer must not show up under the
  // second person.
  await server.signIn(1);
  expect(ownProfile.current).toBeUndefined();
  await late;
  expect(ownProfile.current).toBeUndefined();
  await ownProfile.refresh();
  expect(ownProfile.current?.name).toBe("陈屿");
});
