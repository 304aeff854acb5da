/*
 * Checks how posts are created, refused, withdrawn and deleted, through requests of two members of
 * a test community. Most tests start from one valid set of pictures and change a single field, so
 * a refusal can be traced to that field. Results are read back through the public routes, often as
 * the other member, to see what really was kept. The community is built anew for each test.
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
 * A valid post with a cover and one more picture. Tests spread it and override single fields, so
 * it must itself pass every check.
 */
const PICTURES = {
  title: "纸雕小镇",
  description: "冬天",
  content_type: "IMAGE_SET",
  cover_url: "/media/art/1.svg",
  video_url: ["/media/art/2.svg"],
  ai_prompt_summary: { prompt: "纸雕" },
  adcode: "330100",
  type: 0,
  is_ai: 0,
  user_ip_address: "浙江",
};

it("keeps all that was sent in", async () => {
  const { data } = await lin.post("/newPost/create", PICTURES);
  const post = (await chen.post("/newPost/info", data)).data;
  const { cover_url, video_url, ...rest } = PICTURES;
  expect(post).toMatchObject({ ...rest, user_id: lin.id, like_count: 0, is_liked: false });
  // Addresses are sent in as paths but come back complete with a host, so only their paths are
  // compared.
  expect(new URL(post.cover_url).pathname).toBe(cover_url);
  expect(post.video_url.map((url: string) => new URL(url).pathname)).toEqual(video_url);
});

it("counts letters as people see them", async () => {
  // This family is one letter to the eye but 8 units of a JavaScript string, so 100 of them have a
  // length of 800 and must still pass. The table of refusals below shows that 101 don't.
  const title = "👨‍👩‍👧".repeat(100);
  expect((await lin.post("/newPost/create", { ...PICTURES, title })).status).toBe(200);
});

it("takes a long article, whose pictures don't count as text", async () => {
  const picture = `http://localhost:80/media/art/${"a".repeat(300)}.svg`;
  // The text alone has 20,000 letters, and the address of the picture adds more than 300. The line
  // break at the end is expected to be trimmed.
  const description = `${"字".repeat(20_000)}\n${picture}\n`;
  const article = { ...PICTURES, content_type: "IMAGE_TEXT", description };
  const { data } = await lin.post("/newPost/create", article);
  expect((await chen.post("/newPost/info", data)).data.description).toBe(description.trim());
});

it("can list each post that it has accepted, however deeply its recipe is nested", async () => {
  let ai_prompt_summary = {};
  const create = () => lin.post("/newPost/create", { ...PICTURES, ai_prompt_summary });
  // Wraps the recipe in one more level per round until the server refuses it, so the loop depends
  // on there being a limit. Every depth accepted on the way is then part of the list below.
  while ((await create()).status === 200) ai_prompt_summary = { ai_prompt_summary };
  const list = { is_me: true, page: 1 };
  expect((await lin.post("/newPost/user/list", list)).status).toBe(200);
});

// Each row holds a name, the fields to override and a part of the expected message. The cover
// counts as a picture too, so nine more make ten, one above the limit.
it.each<[string, object, string]>([
  ["no title", { title: " " }, "请输入帖子标题"],
  ["a long title", { title: "👨‍👩‍👧".repeat(101) }, "帖子标题不能超过100个字"],
  ["a long text", { description: "字".repeat(1001) }, "帖子内容不能超过1000个字"],
  ["no picture", { cover_url: "" }, "请上传图片或视频"],
  ["a video that isn't there", { content_type: "VIDEO", video_url: "" }, "请上传图片或视频"],
  ["ten pictures", { video_url: Array(9).fill("/media/art/2.svg") }, "最多发布9张图片"],
  ["a picture that is a program", { cover_url: "javascript:alert(1)" }, "图片地址无效"],
  ["a picture from elsewhere", { video_url: ["https://elsewhere.example/1.jpg"] }, "图片地址无效"],
  ["a kind that isn't for people", { content_type: "DRAMA" }, "提交的内容有误"],
  ["a scope of its own", { type: 3 }, "提交的内容有误"],
])("refuses a post with %s", async (_, changes, text) => {
  const reply = await lin.post("/newPost/create", { ...PICTURES, ...changes });
  expect(reply).toMatchObject({ status: 400, success: false });
  expect(reply.error_msg).toContain(text);
});

it("lets people delete their own posts only, all that they chose or none", async () => {
  const own = await lin.publish("自己的");
  const foreign = await chen.publish("别人的");
  expect((await lin.delete(`/posts/${foreign}`)).status).toBe(403);
  const both = { post_id_list: [own, foreign] };
  // One foreign post in the selection refuses all of it, and the next line makes sure that the
  // caller's own post is still there.
  expect((await lin.post("/newPost/remove", both)).status).toBe(403);
  expect((await chen.post("/newPost/info", { post_id: own })).status).toBe(200);

  await chen.comment(own, "留个言");
  await chen.post("/posts/interactions", { post_id: own, action_type: "LIKE" });
  expect((await lin.delete(`/posts/${own}`)).status).toBe(200);
  expect((await lin.delete(`/posts/${own}`)).status).toBe(404);
  expect(await chen.read("/newPost/tag/post/list", { page: 1 })).toEqual(["别人的"]);
  // Chen's comment has to go along with the post, so the list of chen's comments is empty
  // afterwards.
  expect((await chen.post("/newPost/me/comment/list")).data.total).toBe(0);
});

it.each(["arrived", "is still on its way"])("withdraws a post that %s", async (state) => {
  // The third argument is the key of this request. Sending it again stands for a retry, or for a
  // first attempt that arrives late.
  const create = () => lin.post("/newPost/create", PICTURES, "k1");
  if (state === "arrived") expect((await create()).status).toBe(200);
  // Chen uses the same key, which must not touch lin's post: keys count per account.
  await chen.post("/newPost/withdraw", { once: "k1" });
  expect(await lin.read("/newPost/user/list", { is_me: true })).toHaveLength(
    state === "arrived" ? 1 : 0,
  );
  expect((await lin.post("/newPost/withdraw", { once: "k1" })).status).toBe(200);
  // Once withdrawn, the key stays refused, whether the post had arrived before or not.
  expect(await create()).toMatchObject({ status: 409, error: "taken_back" });
  expect(await lin.read("/newPost/user/list", { is_me: true })).toEqual([]);
});

it("knows which videos somebody has published", async () => {
  const film = { video_url: "/media/films/ferry/3.mp4" };
  const isOut = async (person: Person) =>
    (await person.post("/video/published", film)).data.is_published;
  const id = await lin.publish("渡口", film);
  expect([await isOut(lin), await isOut(chen)]).toEqual([true, false]);
  await lin.delete(`/posts/${id}`);
  // The answer follows the posts that exist now, so deleting the only one makes the film
  // unpublished again.
  expect(await isOut(lin)).toBe(false);
});

it.each([
  ["/media/films/ferry/3.mp4", "/media/films/ferry/3.webp"],
  ["/media/storage/nimbo-uploads/own.mp4", undefined],
])("gives a video its own picture as a cover, or none: %s", async (video_url, cover) => {
  const { data } = await lin.post("/video/generate-cover", { video_url });
  // A refusal carries no data, so the expression gives undefined, which is what the second row
  // expects.
  expect(data && new URL(data.cover_url).pathname).toBe(cover);
});
