/*
 * Checks likes, favourites, views, watched videos and reports through the calls a client makes.
 * Before each test a new community is built in which Lin has published one post, and Chen and Su
 * then act on it as visitors. The small helpers send the calls and pick out the part of the answer
 * that the tests compare.
 */
import { afterEach, beforeEach, expect, it } from "vitest";
import { type Person, testCommunity } from "../posts/testCommunity";

let community: ReturnType<typeof testCommunity>;
let lin: Person;
let chen: Person;
let su: Person;
/**
 * The helpers read this when they are called, so a test that assigns another post makes them act
 * on that one.
 */
let post_id: string;

beforeEach(async () => {
  community = testCommunity();
  lin = await community.join("林晚晴");
  chen = await community.join("陈屿");
  su = await community.join("苏小满");
  post_id = await lin.publish("海边");
});
afterEach(() => community.close());

/**
 * Resolves to the state after the call: true when the mark was set, false when it was taken back.
 */
const toggle = async (person: Person, action_type = "LIKE") =>
  (await person.post("/posts/interactions", { post_id, action_type })).data.is_active;
const info = async (person: Person) => (await person.post("/newPost/info", { post_id })).data;

/**
 * Gives three counts of Lin's posts as this visitor sees them: the items listed, the list's total
 * and the number on the profile. They come from two calls and should agree.
 */
const works = async (visitor: Person) => {
  const whose = { is_me: false, be_user_id: lin.id };
  const { data: list } = await visitor.post("/newPost/user/list", whose);
  const { data: home } = await visitor.post("/user/info/all", whose);
  return [list.items.length, list.total, home.user_data.post_count];
};

it("counts each person's like and favourite once, and takes them back", async () => {
  // The calls run one after another, so Chen's second one takes back the first. Only Su's like is
  // left, hence the count of 1 below.
  expect([await toggle(chen), await toggle(su), await toggle(chen)]).toEqual([true, true, false]);
  expect(await toggle(chen, "FAVORITE")).toBe(true);
  expect(await info(chen)).toMatchObject({
    like_count: 1,
    favorite_count: 1,
    is_liked: false,
    is_favorited: true,
  });
  expect(await info(su)).toMatchObject({ is_liked: true, is_favorited: false });

  // The author's profile adds up the likes received, so it shows Su's one like too.
  const profile = await chen.post("/user/info/all", { be_user_id: lin.id });
  expect(profile.data.user_data).toMatchObject({ post_count: 1, like_count: 1 });
});

it("lists what one liked, favourited and watched, the latest first", async () => {
  const other = await lin.publish("山里");
  const list = (action_type: string) =>
    chen.read("/newPost/user/interactions/list", { action_type });
  await chen.post("/posts/interactions", { post_id: other, action_type: "LIKE" });
  // Gives the two likes different times, so that their order in the list is settled.
  community.pass(1);
  await toggle(chen);
  expect(await list("LIKE")).toEqual(["海边", "山里"]);
  expect(await list("FAVORITE")).toEqual([]);

  // The first post is viewed twice, with the other in between. The second view moves it to the
  // front without listing it again, and its `view_count` stays 1.
  for (const id of [post_id, other, post_id]) {
    community.pass(1);
    await chen.post("/newPost/add/user/view", { post_id: id, source: 1 });
  }
  expect(await chen.read("/newPost/view/list")).toEqual(["海边", "山里"]);
  expect((await info(chen)).view_count).toBe(1);
  expect(await su.read("/newPost/view/list")).toEqual([]);
});

it("tells the author of a like until it is taken back, but never of their own", async () => {
  const heard = async () =>
    (await lin.post("/user/message/list", { message_type_list: [0, 1, 4] })).data.items;
  await toggle(lin);
  expect(await heard()).toEqual([]);
  await toggle(chen);
  await toggle(su);
  // An array in toMatchObject must match in length too, so there are exactly two notices, with
  // Su's later one first.
  expect(await heard()).toMatchObject([
    { message_type: 0, user_info: { user_id: su.id }, post_info: { post_id } },
    { user_info: { user_id: chen.id } },
  ]);
  await toggle(su);
  expect(await heard()).toMatchObject([{ user_info: { user_id: chen.id } }]);
});

it("counts a watched video for the daily tasks", async () => {
  const finish = 7;
  await chen.post("/daily/tasks/accept", { task_type: finish });
  // A `view_status_task` of 5 is recorded as finishing the video, which fulfils the task accepted
  // above and brings the balance to 50.
  const watch = { post_id, view_status: 3, view_status_task: 5 };
  await chen.post("/newPost/record/view/status", watch);
  const { data } = await chen.post("/user/checkin/info");
  expect(data.knowledge_balance).toBe(50);
});

/**
 * Lists that can show a post, each with a body under which the post of the next test qualifies.
 */
const LISTS: readonly (readonly [path: string, body: object])[] = [
  ["tag/post/list", { page: 1 }],
  ["tag/post/list", {}],
  ["division/list", { adcode: "330100" }],
  ["followed/user/list", {}],
  ["user/interactions/list", { action_type: "LIKE" }],
  ["view/list", {}],
  ["search/list/new", { keyword: "海边" }],
];

// The actions are functions because this table is built while the file loads, before beforeEach
// has assigned `chen` and `lin`.
it.each([
  ["reported", (body: object) => chen.post("/newPost/report", { ...body, reason: "其他违规" })],
  ["by somebody blocked", () => chen.post("/user/block", { r_user_id: lin.id })],
])("leaves a post that is %s out of all lists", async (_, part) => {
  // The post has to qualify for every list: the adcode for the division, the title for the search,
  // and the follow, view and like below for the other lists.
  post_id = await lin.publish("海边的城", { adcode: "330100" });
  await chen.post("/user/followed", { be_user_id: lin.id, status: true });
  await chen.post("/newPost/add/user/view", { post_id });
  await toggle(chen);
  const listed = async () => {
    const titles = await Promise.all(
      LISTS.map(([path, body]) => chen.read(`/newPost/${path}`, body)),
    );
    return titles.map((each) => each.includes("海边的城"));
  };
  // Without this first look, a post that had never been listed would pass the check after the
  // report or block.
  expect(await listed()).toEqual(LISTS.map(() => true));
  await part({ post_id });
  expect(await listed()).toEqual(LISTS.map(() => false));
});

it("takes a report with a reason, and then neither shows nor counts the post to that person", async () => {
  expect((await chen.post("/newPost/report", { post_id })).status).toBe(400);
  expect((await chen.post("/newPost/report", { post_id, reason: "其他违规" })).status).toBe(200);
  // The reason is fine here, so the 404 comes from the unknown post alone.
  expect((await chen.post("/newPost/report", { post_id: "x", reason: "色情信息" })).status).toBe(
    404,
  );
  // The report hides the post from Chen in list and counts alike, while Su still sees it.
  expect([await works(chen), await works(su)]).toEqual([
    [0, 0, 0],
    [1, 1, 1],
  ]);
});
