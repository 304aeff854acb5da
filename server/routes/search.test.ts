/*
 * Checks the search for posts and people through its public route, against a community built anew
 * for each test. Lin publishes and Chen searches, so what a block hides is seen from Chen's side.
 * The helpers reduce the answers to titles or names, because the tests compare matches and their
 * order.
 */
import { afterEach, beforeEach, expect, it } from "vitest";
import { type Person, testCommunity } from "../posts/testCommunity";

let community: ReturnType<typeof testCommunity>;
let lin: Person;
let chen: Person;

beforeEach(async () => {
  community = testCommunity();
  lin = await community.join("林晚晴");
  chen = await community.join("陈屿");
});
afterEach(() => community.close());

/**
 * `changes` is spread last, so a test can replace a usual value such as the tabs. Besides the
 * titles, the result keeps the other fields of the answer, among them `total_count` and
 * `user_info_list`.
 */
async function search(keyword: string, changes: object = {}) {
  const usual = { type_list: [1, 2], tab_type_list: ["video"], order_by: "p.view_count desc" };
  const body = { keyword, ...usual, ...changes };
  const { items, ...rest } = (await chen.post("/newPost/search/list/new", body)).data;
  return { ...rest, titles: items.map(({ title }: { title: string }) => title) };
}

// `robots` is published last and has 海 only in its description, yet the first row expects it after
// the two titles. Words that are spread over different posts find nothing, as with 短剧深海. `cat`
// occurs only in the media address within a description, which must not count as text.
it.each([
  ["海", ["鲸落深海", "海边AI短剧", "robots"]],
  ["海边", ["海边AI短剧"]],
  ["短剧海边", ["海边AI短剧"]],
  ["短剧深海", []],
  ["ai短", ["海边AI短剧"]],
  ["ＡＩ 海", ["海边AI短剧"]],
  ["Rob", ["robots"]],
  ["深海，鲸", ["鲸落深海"]],
  ["深海 robots", []],
  ["治愈", ["鲸落深海"]],
  ["晚晴 海边", ["海边AI短剧"]],
  ['" OR title:*', []],
  ["…", []],
  ["cat", []],
])("finds %s", async (keyword, titles) => {
  await lin.publish("海边AI短剧");
  const video = { title: "鲸落深海", category: "治愈系", episode_id: "1", is_public: true };
  await lin.post("/video/publish", { ...video, video_url: "/media/clips/city.mp4" });
  await lin.publish("robots", { description: "在大海里\n/media/art/cat.svg" });
  expect(await search(keyword)).toMatchObject({ titles, total_count: titles.length });
});

const page = async (number: number) => (await search("海", { page: number, size: 2 })).titles;

it("turns its pages without a repeat or a gap, whatever is viewed and published meanwhile", async () => {
  const ids: string[] = [];
  for (const number of [1, 2, 3, 4, 5]) ids.push(await lin.publish(`海${number}`));
  // Must be loaded before the view and the new post. Pages 2 and 3 then have to continue the order
  // seen here: 5 and 4, 3 and 2, then 1.
  const first = await page(1);
  await lin.post("/newPost/add/user/view", { post_id: ids[0] });
  await lin.publish("海6");
  expect([...first, ...(await page(2)), ...(await page(3))]).toEqual(
    [5, 4, 3, 2, 1].map((number) => `海${number}`),
  );
  // Asking for page 1 again starts a fresh order. 海1 now leads with its single view, and 海6
  // follows as the newest of the rest.
  expect((await page(1))[1]).toBe("海6");
});

const people = async (keyword: string, ...besides: string[]) =>
  (await search(keyword, { tab_type_list: ["user", ...besides] })).user_info_list.map(
    ({ user_name }: { user_name: string }) => user_name,
  );

it("finds people, with exact names first, and leaves out those hidden by a block", async () => {
  const known = await community.join("苏小满");
  await community.join("小满满");
  const blocker = await community.join("小满");
  await lin.post("/user/followed", { be_user_id: known.id, status: true });
  await lin.post("/user/update/info", { user_bio: "小满前后" });
  // 苏小满 has a follower, but the exact name still comes first. 林晚晴 matches through her bio alone,
  // so she is last here and absent below, where posts are searched as well.
  expect(await people("小满")).toEqual(["小满", "小满满", "苏小满", "林晚晴"]);
  expect(await people("小满", "video")).toEqual(["小满", "小满满", "苏小满"]);
  expect(await people("苏小满的海", "video")).toEqual(["苏小满", "小满"]);
  await blocker.publish("小满的海");
  await blocker.post("/user/block", { r_user_id: chen.id });
  expect(await people("小满")).toEqual(["小满满", "苏小满", "林晚晴"]);
  expect((await search("小满的海")).titles).toEqual([]);
});
