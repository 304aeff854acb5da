/*
 * Tests follows, the lists of people and the follow marks against a test server. Tests start
 * signed in as the first sample person, lin, who does the following, and some switch accounts to
 * see the other side. The reading of odd list records is tested with a made-up answer in place of
 * `fetch`.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { SAMPLE_PEOPLE } from "../../server/sample/people";
import { blockUser } from "./account";
import { messageOf } from "./ApiError";
import { follows, updateFollowStatus } from "./follow";
import {
  getFollowedRecommendList,
  getFollowerList,
  getFollowingList,
  getRecommendedBloggerList,
  updateFollowedRemarkName,
} from "./peopleLists";
import { getMessageHome } from "./messages";
import { request } from "./request";
import { session } from "./Session";
import { useTestServer } from "./testServer";
import { getUserInfoAll } from "./users";

const server = useTestServer();
const [lin, chen, su, zhou] = SAMPLE_PEOPLE;
const event = { eventName: "follow" } as const;

beforeEach(async () => void (await server.signIn(0)));

const idsOf = ({ items }: { items: readonly { id: string }[] }) => items.map(({ id }) => id);
/**
 * Gives the failure as a plain value, so that both its status and its message can be checked.
 */
const refusal = (call: Promise<unknown>) => call.catch((failure: unknown) => failure);

async function everyoneListed(): Promise<string[]> {
  const lists = [getFollowingList(1), getFollowerList(1), getFollowedRecommendList(1)];
  return (await Promise.all(lists)).flatMap(idsOf);
}

/**
 * Has to look as su, since the count belongs to the person signed in, and then returns to lin, so
 * that the test can go on following.
 */
async function newFansOfSu(): Promise<number> {
  await server.signIn(2);
  const home = await getMessageHome();
  await server.signIn(0);
  return home.countOf(2);
}

it("follows and unfollows, and both people see it", async () => {
  const counts = async () => {
    const { isFollowed, fansCount } = await getUserInfoAll(zhou.id);
    return { isFollowed, fansCount };
  };
  const before = await counts();
  expect(before.isFollowed).toBe(false);

  await updateFollowStatus(zhou.id, true, event);
  // Following again must change nothing: the count below rises by one, not two.
  await updateFollowStatus(zhou.id, true, event);
  expect(await counts()).toEqual({ isFollowed: true, fansCount: before.fansCount + 1 });
  expect(idsOf(await getFollowingList(1))[0]).toBe(zhou.id);
  // The two lists work in opposite ways: this one leaves out people already followed, while the
  // recommended bloggers include zhou only during the follow.
  expect(idsOf(await getFollowedRecommendList(1))).not.toContain(zhou.id);
  expect((await getRecommendedBloggerList()).map(({ id }) => id)).toContain(zhou.id);

  await updateFollowStatus(zhou.id, false, event);
  expect(await counts()).toEqual(before);
  expect((await getRecommendedBloggerList()).map(({ id }) => id)).not.toContain(zhou.id);
});

it("tells the followed person, until the follow is taken back", async () => {
  const before = await newFansOfSu();
  await updateFollowStatus(su.id, true, event);
  expect(await newFansOfSu()).toBe(before + 1);
  await updateFollowStatus(su.id, false, event);
  expect(await newFansOfSu()).toBe(before);
});

it("refuses to follow oneself, here and on the server", async () => {
  const url = "/api/v1/user/followed";
  const local = await refusal(updateFollowStatus(lin.id, true, event));
  const remote = await refusal(request("POST", url, { body: { be_user_id: lin.id } }));
  // Without a 400, the local refusal can't be the server's answer, so both checks are known to
  // exist though their words are the same.
  expect(local).not.toHaveProperty("status", 400);
  expect(remote).toHaveProperty("status", 400);
  expect([local, remote].map((failure) => messageOf(failure))).toEqual([
    "不能自己关注自己",
    "不能自己关注自己",
  ]);
});

it("shows a remark name to the one who gave it", async () => {
  await updateFollowedRemarkName(chen.id, " 分镜老师 ");
  const { items } = await getFollowerList(1);
  expect(items.find(({ id }) => id === chen.id)).toMatchObject({
    name: chen.name,
    remarkName: "分镜老师",
    isMutual: true,
  });
  await expect(updateFollowedRemarkName(chen.id, " ")).rejects.toThrow("请填写完整");
});

// In a row, `id` may number the tie rather than the person. It counts as the person's id only if
// nothing better is found: {id: 5, be_user_id: 7} gives person 7 with tie 5, while {id: 5} with a
// nickname gives 5 for both.
it.each([
  ["its own id last", { id: 5, be_user_id: 7, be_user_name: "深处" }, { id: "7", tieId: "5" }],
  [
    "a part that has one",
    { id: 5, user: {}, follower_user_info: { id: 7 } },
    { id: "7", tieId: "5" },
  ],
  [
    "the part before the rest",
    { user_name: "旧", from_user: { user_id: 7, name: "新" } },
    { id: "7" },
  ],
  ["its own id", { id: 5, nickname: "深处" }, { id: "5", name: "深处", tieId: "5" }],
  [
    "ties that have numbers",
    { id: 5, followed_status: 2, mutual: 3 },
    { isFollowed: true, isMutual: true },
  ],
])("takes the person in a list's record from %s", async (_, row, person) => {
  // The list sits inside `page` under a name of its own, so the reader has to search for it.
  const answer = Response.json({ data: { page: { fans_of_mine: [row] } } });
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(answer);
  expect((await getFollowerList(1)).items).toMatchObject([person]);
});

it("forgets the follow marks with the account", async () => {
  await follows.set(zhou.id, true, event);
  expect(follows.isOn(zhou.id)).toBe(true);
  await session.logout();
  expect(follows.isOn(zhou.id)).toBe(false);
});

it("hides two people from each other's lists when one has blocked the other", async () => {
  await blockUser(chen.id);
  expect(await everyoneListed()).not.toContain(chen.id);

  // The block works both ways: chen, who blocked nobody, no longer sees lin and can't follow lin
  // either.
  await server.signIn(1);
  expect(await everyoneListed()).not.toContain(lin.id);
  await expect(updateFollowStatus(lin.id, true, event)).rejects.toThrow("暂时无法关注该用户");
});
