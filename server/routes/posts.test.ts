/*
 * Checks which posts each reader gets to see, and in which order, by sending requests to a test
 * community. Every test starts with a fresh community and two members, lin and chen, who act as
 * author and reader in turn. Posts are published through the same API that is then read, so the
 * order of publishing matters to most expectations. The cases cover numbered pages, the endless
 * stream, feeds by subject, related videos, and posts hidden by review, privacy or blocking.
 */
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { type Person, testCommunity } from "../posts/testCommunity";

const TAG_LIST = "/newPost/tag/post/list";
const PICTURE = { cover_url: "/media/art/a.svg", video_url: [] };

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
 * Waits for each post before sending the next, so the ids stand in the order of publishing and the
 * titles count up from 1: name "旧" and count 2 give 旧1 and 旧2.
 */
async function publishAll(author: Person, count: number, name = "旧"): Promise<string[]> {
  const ids: string[] = [];
  for (let index = 1; index <= count; index++) ids.push(await author.publish(`${name}${index}`));
  return ids;
}

/**
 * Uses the route for episodes, which takes is_public, and returns the id of a post that its author
 * alone can see.
 */
async function publishPrivately(author: Person): Promise<string> {
  const video = { title: "第一集", episode_id: "1", category: "剧情", is_public: false };
  const video_url = "/media/clips/city.mp4";
  return (await author.post("/video/publish", { ...video, video_url })).data.id;
}

describe("pages", () => {
  // The second value is how many old posts are read twice. Newest first, page 1 brings 旧8 to 旧5.
  // Two new posts then push the rest down, so page 2 brings 旧6 to 旧3 and page 3 brings 旧2 and 旧1:
  // ten readings of eight posts, two of them repeated. The hot order must not shift at all.
  it.each([
    ["published_at desc", 2],
    ["hot", 0],
  ])("by %s miss nothing while posts arrive, and repeat %i", async (order_by, repeated) => {
    await publishAll(lin, 8);
    const page = (number: number) => chen.read(TAG_LIST, { page: number, size: 4, order_by });
    const read = await page(1);
    await publishAll(lin, 2, "新");
    read.push(...(await page(2)), ...(await page(3)));

    // The new posts may or may not turn up, so only the old ones are counted.
    const old = read.filter((title) => title.startsWith("旧"));
    expect(new Set(old).size).toBe(8);
    expect(old.length - 8).toBe(repeated);
  });

  it("of the hot feed keep their order for a while, whatever is liked meanwhile", async () => {
    const ids = await publishAll(lin, 6);
    const page = (number: number) => chen.read(TAG_LIST, { page: number, size: 3 });
    const before = [...(await page(1)), ...(await page(2))];
    await chen.post("/posts/interactions", { post_id: ids[0], action_type: "LIKE" });
    expect([...(await page(1)), ...(await page(2))]).toEqual(before);

    // Moves the community's clock on by five minutes, after which the like has to count and its
    // post, 旧1, leads the feed.
    community.pass(5 * 60_000);
    expect((await page(1))[0]).toBe("旧1");
  });

  it("tell how many there are", async () => {
    await publishAll(lin, 5);
    // Five posts at two a page make three pages, the last of which holds a single post.
    const { data } = await chen.post(TAG_LIST, { page: 3, size: 2 });
    expect(data).toMatchObject({ page: 3, size: 2, total: 5, pages: 3 });
    expect(data.items).toHaveLength(1);
  });
});

it.each([
  [125, 100],
  [30, 10],
])(
  "streams %i posts without an end, and repeats one after %i others",
  async (count, distance) => {
    await publishAll(lin, count);
    const sent: string[] = [];
    // Leaves out the page number, which is what makes the route answer from the endless stream.
    // Fifteen answers of 20 give 300 posts, more than were published, so repeats must occur.
    for (let time = 0; time < 15; time++) sent.push(...(await chen.read(TAG_LIST, { size: 20 })));
    expect(sent).toHaveLength(300);
    // Counts the posts between a title and its previous appearance: positions 3 and 14 give 14 - 3
    // - 1 = 10. A first appearance has no earlier copy and its number means nothing, so the next
    // line drops it.
    const distances = sent.map((title, at) => at - sent.lastIndexOf(title, at - 1) - 1);
    const repeats = distances.filter((_, at) => sent.indexOf(sent[at]!) < at);
    expect(Math.min(...repeats)).toBeGreaterThanOrEqual(distance);
  },
  20_000,
);

describe("feeds", () => {
  // Two videos and a set of pictures, each with another city code. The set names no type, and the
  // cases below expect it in the circle as well as on the home page.
  beforeEach(async () => {
    await lin.publish("圈子", { type: 0, adcode: "330100" });
    await lin.publish("首页", { type: 1, adcode: "330200" });
    await lin.publish("图集", { ...PICTURE, content_type: "IMAGE_SET", adcode: "510100" });
  });

  // Each row holds a name, a path, the filter to send and the titles expected, newest first. A
  // code that ends in four zeros stands for a whole province, so 330000 finds both 330100 and
  // 330200.
  it.each<[string, string, object, string[]]>([
    ["the circle", TAG_LIST, { type_list: [0, 2] }, ["图集", "圈子"]],
    ["the home page", TAG_LIST, { type_list: [1, 2] }, ["图集", "首页"]],
    ["videos", TAG_LIST, { content_type_list: ["VIDEO"] }, ["首页", "圈子"]],
    ["a tag nobody used", TAG_LIST, { tag_id: 5 }, []],
    ["a city", "/newPost/division/list", { adcode: "330200" }, ["首页"]],
    ["a province", "/newPost/division/list", { adcode: "330000" }, ["首页", "圈子"]],
    ["nothing of the next province", "/newPost/division/list", { adcode: "500000" }, []],
  ])("show %s", async (_, path, body, titles) => {
    const order_by = "published_at desc";
    expect(await chen.read(path, { ...body, order_by, page: 1 })).toEqual(titles);
  });

  it("show the posts of those whom one follows, and nobody else's", async () => {
    await chen.publish("自己的");
    // Chen has just published, so the empty list also shows that one's own posts don't count as
    // followed.
    expect(await chen.read("/newPost/followed/user/list")).toEqual([]);
    await chen.post("/user/followed", { be_user_id: lin.id, status: true });
    expect(await chen.read("/newPost/followed/user/list")).toHaveLength(3);
  });

  it("never let the name of a sorting into a query", async () => {
    const order_by = "1; DROP TABLE posts --";
    expect(await chen.read(TAG_LIST, { page: 1, order_by })).toHaveLength(3);
    // "constructor" is a name that a lookup in a plain object would find by inheritance. It has to
    // be treated like any other unknown sorting, which still gives a full list.
    expect(await chen.read(TAG_LIST, { page: 1, order_by: "constructor" })).toHaveLength(3);
  });

  it("are open to guests, except personal ones", async () => {
    const { post } = community.guest;
    // Two of the three posts, because a request without a page number is answered by the stream,
    // which brings videos only.
    expect((await post(`/api/v1${TAG_LIST}`)).data.items).toHaveLength(2);
    for (const path of ["followed/user/list", "user/interactions/list", "view/list"])
      expect((await post(`/api/v1/newPost/${path}`)).status).toBe(401);
    expect((await post("/api/v1/newPost/user/list", { is_me: true })).status).toBe(401);
  });
});

it("brings related videos, and others when asked from the last of them", async () => {
  const ids = await publishAll(lin, 30);
  const first = await chen.post("/newPost/info/list", { post_id: ids.at(-1) });
  const last = first.data.items.at(-1).post_id;
  const second = await chen.post("/newPost/info/list", { post_id: last });
  // Joins both answers by id. To reach all 30, the second has to supply what the first left out,
  // including the post from which the first one was asked.
  const seen = new Set([...first.data.items, ...second.data.items].map(({ post_id }) => post_id));
  expect(seen.size).toBe(30);
});

// Each row holds the post asked from, the titles that must open the answer in this order, and
// titles that must not appear because they come earlier in the drama. Episodes sort by number, not
// by text: after 第2集 comes 第三集, written with a Chinese numeral, then 第10集, and the extra 花絮 last.
it.each([
  [
    "《渡口》第2集",
    ["《渡口》第三集 归人", "《渡口》第10集", "《渡口》花絮"],
    ["《渡口》楔子", "《渡口》第1集"],
  ],
  ["《渡口》楔子", ["《渡口》第1集", "《渡口》第2集", "《渡口》第三集 归人"], []],
  ["《渡口》花絮", [], ["《渡口》第1集", "《渡口》第2集"]],
  ["旧1", [], []],
])("brings the rest of a drama after %s", async (seed, rest, watched) => {
  const ids = new Map<string, string>();
  const publish = async (author: Person, title: string) =>
    ids.set(title, await author.publish(title));
  await publish(lin, "《渡口》楔子");
  // Published out of order, so that neither the order of publishing nor its reverse could pass for
  // the order of episodes.
  for (const title of ["10集", "2集", "1集"]) await publish(lin, `《渡口》第${title}`);
  for (const title of ["《渡口》花絮", "《渡口》第三集 归人", "旧1"]) await publish(lin, title);
  // An article with a fitting title, and below it an episode of the same name by another author.
  // Neither may slip in among the episodes that lin has published as videos.
  await lin.publish("《渡口》第4集", { ...PICTURE, content_type: "IMAGE_TEXT" });
  for (const title of ["灯塔 第3集", "《渡口》第3集", "灯塔 第2集"]) await publish(chen, title);

  const titles = await chen.read("/newPost/info/list", { post_id: ids.get(seed) });
  expect(titles.slice(0, rest.length)).toEqual(rest);
  expect(titles.filter((title) => [seed, ...watched].includes(title))).toEqual([]);
  // Another drama comes as a whole, too.
  expect(titles[titles.indexOf("灯塔 第2集") + 1]).toBe("灯塔 第3集");
});

it("brings a long drama in several answers", async () => {
  const seed = await lin.publish("《渡口》第1集");
  // After the first of 103 episodes, 102 are left. The first answer stops at 100, and asking again
  // from its last post has to bring the remaining two.
  for (let number = 2; number <= 103; number++) await lin.publish(`《渡口》第${number}集`);
  const first = await chen.post("/newPost/info/list", { post_id: seed });
  expect(first.data.items).toHaveLength(100);
  const last = first.data.items.at(-1).post_id;
  expect(await chen.read("/newPost/info/list", { post_id: last })).toEqual(
    expect.arrayContaining(["《渡口》第102集", "《渡口》第103集"]),
  );
});

describe("a post that isn't open to all", () => {
  const own = { is_me: true, content_type_list: ["VIDEO"] };

  // The last value is the review state under which the author's own list finds the post. The
  // private video stands under another state than the failed one, so privacy and review are
  // separate reasons for hiding a post.
  it.each<[string, (author: Person) => Promise<string>, number]>([
    ["that failed its review", (author) => author.publish("加微信领福利"), 2],
    ["kept to oneself", publishPrivately, 1],
  ])("%s shows to its author alone", async (_, publish, review) => {
    const post_id = await publish(lin);
    expect(await lin.read("/newPost/user/list", { ...own, review_list: [review] })).toHaveLength(1);
    expect((await lin.post("/newPost/info", { post_id })).data.post_id).toBe(post_id);

    expect(await chen.read(TAG_LIST, { page: 1 })).toEqual([]);
    expect(await chen.read("/newPost/user/list", { be_user_id: lin.id })).toEqual([]);
    // One body serves all three routes below. Each has to answer 404 rather than 403, which
    // doesn't give away that the post exists.
    const asked = { post_id, action_type: "LIKE", content: "好" };
    for (const path of ["/newPost/info", "/posts/interactions", "/newPost/add/comment"])
      expect((await chen.post(path, asked)).status).toBe(404);
  });
});

it("hides people who blocked each other from both", async () => {
  const ids = [await lin.publish("林的"), await chen.publish("陈的")];
  // Only lin blocks, yet both lose sight of each other's posts, in lists, by id and in the count
  // on the profile.
  await lin.post("/user/block", { r_user_id: chen.id });
  expect(await lin.read(TAG_LIST, { page: 1 })).toEqual(["林的"]);
  expect(await chen.read(TAG_LIST, { page: 1 })).toEqual(["陈的"]);
  expect((await lin.post("/newPost/info", { post_id: ids[1] })).status).toBe(404);
  expect((await chen.post("/newPost/info", { post_id: ids[0] })).status).toBe(404);
  const { data } = await lin.post("/user/info/all", { is_me: false, be_user_id: chen.id });
  expect(data.user_data.post_count).toBe(0);
});

it("notifies the author of a review's outcome", async () => {
  await lin.publish("加微信领福利");
  await lin.publish("海边的一天");
  await lin.read("/newPost/user/list", { is_me: true });
  const { data } = await lin.post("/user/message/global/list", { message_type_list: [6] });
  // Messages come newest first, so the approval of the second post stands before the rejection of
  // the first.
  expect(data.items.map(({ title }: { title: string }) => title)).toEqual([
    "作品已通过审核",
    "作品未通过审核",
  ]);
});
