/*
 * Checks the message pages from both ends: one person acts, and another is told about it on every
 * device. Posts, foreign comments and pushes are made through the API, while what the page shows
 * is read with tab, entry and unread. Unread counts are compared with a value taken beforehand,
 * because a new account may already have messages. Steps that change a count are followed by
 * polling on the other device, since the news takes time to arrive there.
 */
import { type APIRequestContext, type Browser, expect, type Page, test } from "@playwright/test";
import {
  button,
  closeDevices,
  inReach,
  newDevice,
  newPhone,
  openApp,
  openAsAuthor,
  openAsSomebody,
  signInBySms,
  smsCode,
} from "./person";

const TITLE = "给消息页看的湖";

test.afterEach(closeDevices);

const tab = (page: Page) =>
  page.getByRole("navigation", { name: "主导航" }).getByRole("button", { name: /消息/ });
/**
 * The title is used as a pattern and may match any part of the button's name, so characters
 * special to patterns would not be taken literally.
 */
const entry = (page: Page, title: string) =>
  inReach(page.getByRole("main")).getByRole("button", { name: new RegExp(title) });

/**
 * Without a title it reads the tab's badge, with one it reads that entry. A text with "3条未读" gives
 * 3; a text without such a part gives 0, so a vanished badge counts as nothing unread.
 */
async function unread(page: Page, title?: string): Promise<number> {
  const text = await (title ? entry(page, title) : tab(page)).textContent();
  return Number(/(\d+)条未读/.exec(text ?? "")?.[1] ?? 0);
}

/**
 * Each call is a new device. Calling it twice with one phone number gives two devices of the same
 * person.
 */
async function openAs(browser: Browser, phone: string, baseURL?: string): Promise<Page> {
  const page = await newDevice(browser, baseURL);
  await openApp(page);
  await page.goto("/login");
  await signInBySms(page, phone);
  return page;
}

/**
 * Signs in through the API as the owner of the number: it asks for a code, reads it, trades it for
 * a token and creates the post. It returns without waiting for the review, so the caller has to
 * allow for that.
 */
async function publish(request: APIRequestContext, phone: string, title = TITLE): Promise<string> {
  await request.post("/api/v2/login/phone/sms", { data: { phone } });
  const data = { phone, sms_code: await smsCode(request, phone) };
  const token = (await (await request.post("/api/v2/login/phone", { data })).json()).data;
  const reply = await request.post("/api/v1/newPost/create", {
    headers: { authorization: `Bearer ${token}` },
    data: {
      title,
      description: "水很静",
      content_type: "IMAGE_SET",
      cover_url: "/media/pictures/sea.webp",
      type: 2,
    },
  });
  return (await reply.json()).data.post_id;
}

test(
  "a like, a comment and a follow reach all devices at once, and are read on all",
  { tag: "@own" },
  async ({ browser, baseURL, request }) => {
    // Three devices sign in one after another, so the time limit is tripled.
    test.slow();
    const phone = newPhone();
    const postId = await publish(request, phone);
    const phoneOfAuthor = await openAs(browser, phone, baseURL);
    const tabletOfAuthor = await openAs(browser, phone, baseURL);
    const devices = [phoneOfAuthor, tabletOfAuthor];
    for (const device of devices) await tab(device).click();
    // The approval is itself a message. Counting before it has arrived would make the number jump
    // by one later and spoil the sums below.
    await expect(entry(phoneOfAuthor, "系统通知")).toContainText("作品已通过审核");
    const before = await unread(phoneOfAuthor);

    const visitor = await openAs(browser, newPhone(), baseURL);
    await visitor.goto(`/post/${postId}`);
    await visitor.locator("form").getByRole("button", { name: /^赞 / }).click();
    await button(visitor, "关注").click();
    await visitor.getByLabel("评论", { exact: true }).fill("想去看看");
    await button(visitor, "发送").click();

    for (const device of devices) {
      // A like, a follow and a comment make three, one under each entry. The total is polled
      // first; once it is right, the entries are read directly.
      await expect.poll(() => unread(device)).toBe(before + 3);
      for (const title of ["赞与收藏", "新增粉丝", "评论"])
        expect(await unread(device, title)).toBe(1);
    }

    await entry(phoneOfAuthor, "评论").click();
    await phoneOfAuthor.getByRole("button", { name: /评论了你的作品/ }).click();
    const comment = phoneOfAuthor.getByRole("article").filter({ hasText: "想去看看" }).last();
    await expect(comment).toHaveAttribute("data-pointed-out", "true");
    await expect(comment).toBeInViewport({ ratio: 1 });
    // Reading the comment on the phone takes one off the tablet too, from before + 3 to before +
    // 2.
    await expect.poll(() => unread(tabletOfAuthor)).toBe(before + 2);
    expect(await unread(tabletOfAuthor, "评论")).toBe(0);

    // The tablet now reads the other two, so the phone must come back down to the starting count.
    await entry(tabletOfAuthor, "新增粉丝").click();
    await button(tabletOfAuthor, "回关").click();
    await expect(button(tabletOfAuthor, "已关注")).toBeDisabled();
    await button(tabletOfAuthor, "返回").click();
    await entry(tabletOfAuthor, "赞与收藏").click();
    await tabletOfAuthor.getByRole("button", { name: /赞了你的作品/ }).click();
    await expect(tabletOfAuthor.getByRole("heading", { name: TITLE })).toBeVisible();

    await phoneOfAuthor.goto("/home");
    await expect.poll(() => unread(phoneOfAuthor)).toBe(before);
    // The visitor is told that the author now follows them, too.
    await visitor.goto("/home");
    await tab(visitor).click();
    await expect.poll(() => unread(visitor, "新增粉丝")).toBe(1);
  },
);

test("answers a comment in place, and keeps the words when that fails", async ({ page }) => {
  await openApp(page);
  await page.goto("/login");
  const phone = newPhone();
  await signInBySms(page, phone);
  const postId = await publish(page.request, phone);
  // The commenter acts through the API with an explicit token, while the page stays signed in as
  // the author.
  const login = await page.request.post("/api/v2/login/password", {
    data: { phone: "13800000004", password: "nimbo2025" },
  });
  const headers = { authorization: `Bearer ${(await login.json()).data}` };
  const data = { post_id: postId, content: "在哪里？" };
  const say = () => page.request.post("/api/v1/newPost/add/comment", { headers, data });
  // Retried until the post has passed its review, since others can't see it before.
  await expect.poll(async () => (await say()).ok()).toBe(true);

  await page.goto("/messages/comments");
  await button(page, "周一鸣的主页").click();
  await expect(page).toHaveURL(/other-person-home/);
  await page.goBack();
  // The second tap of a double tap must not close the keyboard.
  await button(page, "回复").dblclick();
  const input = page.getByLabel("回复 @周一鸣");
  await expect(input).toBeFocused();
  await input.fill("千岛湖");
  // The first reply never reaches the server, the second goes through. In between, the typed words
  // must still be in the field.
  await page.route("**/newPost/add/comment", (route) => route.abort(), { times: 1 });
  await button(page, "发送").click();
  await expect(page.getByText("回复失败，请稍后重试")).toBeVisible();
  await expect(input).toHaveValue("千岛湖");
  await button(page, "发送").click();
  await expect(page.getByText("回复成功")).toBeVisible();

  await page.getByTitle("切换列表").click();
  await button(page, "我的评论").click();
  // Given a list, the check is met as soon as one of the articles contains the words; further
  // articles do no harm.
  await expect(page.getByRole("article")).toContainText(["千岛湖"]);
  await expect(page.getByRole("article")).toContainText(["在哪里？"]);
});

test("a push opens its notice, however far down the list that is", async ({ browser, baseURL }) => {
  const { page, id } = await openAsSomebody(browser, baseURL);
  const like = async (content: string) => {
    const data = { user_id: id, message_type: 0, content };
    await page.request.post("/dev/push", { data });
  };
  await like("最早的赞");
  const list = page.waitForResponse("**/user/message/list");
  await page.goto("/messages/likes");
  // The like just pushed is read at the head of the list, before newer ones bury it, to learn its
  // id.
  const [earliest] = (await (await list).json()).data.items;
  // One after another, so their order is fixed and the first like ends up below 25 newer ones.
  for (let count = 1; count <= 25; count++) await like(`后来的赞${count}`);

  // The whole route is encoded, because its own question mark and equals sign have to stay part of
  // rawLink.
  const link = encodeURIComponent(`/messages/likes?id=${earliest.message_id}`);
  await page.goto(`/deep-link-bridge?rawLink=${link}`);
  await expect(page.getByText("最早的赞")).toBeInViewport({ ratio: 1 });
});

test("a rejected post can be opened, but takes no comments", async ({ page }) => {
  const phone = newPhone();
  // This post differs from the accepted one only in its title, so the title is what gets it
  // rejected.
  await publish(page.request, phone, "加微信看湖");
  await openApp(page);
  await page.goto("/login");
  await signInBySms(page, phone);
  await page.goto("/messages/system");
  await page.getByRole("button", { name: /作品未通过审核/ }).click();
  await expect(page.getByRole("heading", { name: "加微信看湖" })).toBeVisible();
  // Checked after the heading is visible, as a page still loading would have no comment field
  // either.
  await expect(page.getByLabel("评论", { exact: true })).toHaveCount(0);
});

test("shows small copies of avatars, and the whole picture where there is none", async ({
  page,
}) => {
  const asked: string[] = [];
  // Notes the query of each avatar request and passes it on. An empty entry would mean that the
  // whole picture was fetched.
  await page.route(/avatar\.png/, (route) => {
    asked.push(new URL(route.request().url()).search);
    return route.fallback();
  });
  await openAsAuthor(page);
  await tab(page).click();
  const face = entry(page, "陈屿").getByRole("img", { name: "陈屿" });
  const width = () => face.evaluate((image: HTMLImageElement) => image.naturalWidth);
  await expect.poll(width).toBe(160);
  expect(asked).not.toContain("");

  // The handler added last is asked first, so small copies now fail with 400. The natural width
  // tells which file is shown: 160 pixels for the copy, 720 for the whole picture.
  await page.route(/x-oss-process/, (route) => route.fulfill({ status: 400 }));
  await page.reload();
  await expect.poll(width).toBe(720);
});
