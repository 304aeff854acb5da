/*
 * Follows a post from opening it to liking, commenting, sharing, reporting and its removal. Most
 * tests enter through `openPost`, which signs a newcomer in, looks the id up by title and goes to
 * the address directly, as a link would; `openAgainFromList` then reaches the same post through a
 * list, where sharing and layout differ. Failures are staged by routes that abort or rewrite
 * single calls. Devices opened along the way are closed after each test.
 */
import { type APIRequestContext, expect, type Page, test } from "@playwright/test";
import {
  button,
  closeDevices,
  failOnce,
  field,
  inReach,
  nextSocket,
  openApp,
  openAsNewcomer,
  openAsSomebody,
  settle,
} from "./person";

test.afterEach(closeDevices);

/** A post whose pictures move everything below them when they load. */
const ARTICLE = "第一次演“路人甲”，我给她写了三千字小传";
const TITLE = "在舟山慢慢走三天｜本地人版";

/**
 * The search may return other posts too, so the title must match exactly. If none does, reading
 * `post_id` of undefined throws and the test stops here.
 */
async function idOf(request: APIRequestContext, title: string): Promise<string> {
  const data = { keyword: title, tab_type_list: ["image_set", "image_text"] };
  const reply = await request.post("/api/v1/newPost/search/list/new", { data });
  const { items } = (await reply.json()).data;
  return items.find((post: { title: string }) => post.title === title).post_id;
}

async function openPost(page: Page): Promise<void> {
  await openAsNewcomer(page);
  await page.goto(`/post/${await idOf(page.request, TITLE)}`);
  await expect(page.getByRole("heading", { name: TITLE })).toBeVisible();
  await settle(page);
}

async function openAgainFromList(page: Page): Promise<void> {
  await button(page, /^舟山小鱼/)
    .first()
    .click();
  await button(page, TITLE).first().click();
  await settle(page);
}

/**
 * Finds a button whose name is the label followed by a number, such as 收藏 12. The digit keeps
 * buttons with the bare label out.
 */
const mark = (page: Page, name: string) => button(page, new RegExp(`^${name} \\d`));
const likeOf = (page: Page) => page.locator("form").getByRole("button", { name: /^赞 / });

/**
 * Runs inside the page, so it can't use anything from this module. It cancels navigations to
 * addresses that don't start with http and notes the address on the body, where the test reads it
 * as `data-other-app`.
 */
function stayInApp(): void {
  navigation.addEventListener("navigate", (event) => {
    if (event.destination.url.startsWith("http")) return;
    event.preventDefault();
    document.body.dataset.otherApp = event.destination.url;
  });
}

test("keeps what a person does with a post", async ({ page }) => {
  // Unique, since an earlier try may have left a comment on the same post.
  const comment = `明年也去 ${Date.now()}`;
  await openPost(page);
  await likeOf(page).click();
  await mark(page, "收藏").click();
  await button(page, "关注").click();
  await page.getByLabel("评论", { exact: true }).fill(comment);
  await button(page, "发送").click();
  await expect(page.getByText("评论已发布")).toBeVisible();

  // After the reload the marks can no longer come from the state of the old page.
  await page.reload();
  await expect(likeOf(page)).toHaveAttribute("aria-pressed", "true");
  await expect(mark(page, "收藏")).toHaveAttribute("aria-pressed", "true");
  await expect(button(page, "已关注")).toBeVisible();
  await expect(page.getByRole("article").getByText(comment)).toBeVisible();
});

test("takes a comment by keys alone, and says what is wrong with one", async ({ page }) => {
  await openPost(page);
  const comment = page.getByLabel("评论", { exact: true });
  // 350 characters are exactly the limit. Two tabs lead to the button for 😂, and Enter appends it,
  // which makes the comment too long. Sending must then fail without losing the text or the focus.
  await comment.fill("字".repeat(350));
  await comment.press("Tab");
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await expect(comment).toHaveValue(`${"字".repeat(350)}😂`);
  await expect(comment).toBeFocused();
  await button(page, "发送").click({ force: true });
  await expect(page.getByText("评论不能超过350个字")).toBeVisible();
  await expect(comment).toBeFocused();

  // Removes the emoji, so 350 characters remain and are accepted. One tab now leads to 发送, the
  // stop before the emoji button.
  await comment.press("Backspace");
  await comment.press("Tab");
  await expect(button(page, "发送")).toBeFocused();
  await page.keyboard.press("Enter");
  await expect(page.getByText("评论已发布")).toBeVisible();
  await expect(comment).toHaveValue("");
  await expect(button(page, "发送")).toHaveCount(0);
});

test("takes a like back that doesn't reach the server", async ({ page }) => {
  await openPost(page);
  await page.route("**/posts/interactions", (route) => route.abort());
  // The heart may fill at once, but has to be empty again after the aborted call.
  await likeOf(page).click();
  await expect(page.getByRole("status")).not.toBeEmpty();
  await expect(likeOf(page)).toHaveAttribute("aria-pressed", "false");
});

test("likes by a double tap, and opens the pictures by a single one", async ({ page }) => {
  await openPost(page);
  const picture = button(page, "查看大图 1/3");
  // The second double tap must not take the like back, as a plain toggle would.
  await picture.dblclick();
  await picture.dblclick();
  await expect(likeOf(page)).toHaveAttribute("aria-pressed", "true");
  const write = button(page, "说点什么...");
  // A single tap may take effect only after a pause, in case a second one follows. Checking for
  // absence right away would pass too early, hence the wait here and again further down.
  await page.waitForTimeout(400);
  await expect(write).toHaveCount(0);
  await picture.click();
  await expect(write).toBeVisible();
  await settle(page);
  // Only taps on a locator wait by themselves until the place is free.
  await expect(page.locator("[data-tap-guard]")).toHaveCount(0);
  // A tap closes the pictures, and doesn't reach the page below.
  await page.touchscreen.tap(200, 400);
  await expect(write).toHaveCount(0);
  await settle(page);
  await page.waitForTimeout(400);
  await expect(write).toHaveCount(0);
  await picture.click();
  await write.click();
  await expect(page.getByLabel("评论", { exact: true })).toBeFocused();
});

test("turns large pictures by the arrow keys, and closes them by Escape", async ({ page }) => {
  await openPost(page);
  const picture = button(page, "查看大图 1/3");
  await picture.press("Enter");
  await settle(page);
  // The walk starts at 1/3, goes on to the last picture and then one back, so both directions are
  // covered.
  for (const [key, place] of [
    ["ArrowRight", "2/3"],
    ["ArrowRight", "3/3"],
    ["ArrowLeft", "2/3"],
  ] as const) {
    await page.keyboard.press(key);
    await expect(inReach(page.getByText(place, { exact: true }))).toBeVisible();
  }
  await page.keyboard.press("Escape");
  // Closing returns the focus to the button that opened the pictures, so a keyboard user keeps the
  // place.
  await expect(picture).toBeFocused();
});

test("opens at the comment that a link means, deep in a thread", async ({ page, request }) => {
  const login = await request.post("/api/v2/login/password", {
    data: { phone: "13800000004", password: "nimbo2025" },
  });
  const headers = { authorization: `Bearer ${(await login.json()).data}` };
  const post_id = await idOf(request, ARTICLE);
  // Without `to_comment_id` the field is undefined and vanishes from the JSON, which makes a
  // comment on the post itself. With it, the comment is a reply.
  async function say(content: string, to_comment_id?: string): Promise<string> {
    const data = { post_id, content, source: 0, to_comment_id };
    const reply = await request.post("/api/v1/newPost/add/comment", { headers, data });
    return (await reply.json()).data.comment_id;
  }
  const head = await say("第一个来的");
  let meant = "";
  // Each call is awaited, so the comments arrive in order. `meant` ends up as the id of the last
  // reply, 回复11, since the index runs from 0 to 11. The 40 later comments then add to what
  // surrounds the thread.
  for (let index = 0; index < 12; index++) meant = await say(`回复${index}`, head);
  for (let index = 0; index < 40; index++) await say(`后来的${index}`);

  await openApp(page);
  await page.goto(`/post/${post_id}?comment_id=${meant}`);
  const pointedOut = page.locator("[data-pointed-out=true]").filter({ hasText: "回复11" });
  await expect(pointedOut).toBeInViewport({ ratio: 1 });
});

test("shares a text when a link has led to it, and a card when a list has", async ({
  page,
  context,
}) => {
  // Reading and writing the clipboard from a script needs these permissions.
  await context.grantPermissions(["clipboard-read", "clipboard-write"]);
  const copied = () => page.evaluate(() => navigator.clipboard.readText());
  await openPost(page);
  await page.evaluate(stayInApp);
  const id = await idOf(page.request, TITLE);
  await button(page, "分享").click();
  await button(page, "复制链接").click();
  await expect.poll(copied).toContain(`“${id}”`);
  // Imitates Safari, which refuses to copy once the page has waited for the server after a tap.
  await page.evaluate(() => (navigator.clipboard.writeText = () => Promise.reject(new Error())));
  await button(page, "分享").click();
  await button(page, "微信").click();
  // Since `writeText` now rejects, the text must get to the clipboard by another way. The whole
  // text is compared: title, invitation and address, each on its own line.
  await expect.poll(copied).toBe(`${TITLE}\n快来看看这条内容～\n${page.url()}`);
  await expect(page.locator("body")).toHaveAttribute("data-other-app", "weixin://");

  await openAgainFromList(page);
  await button(page, "分享").click();
  // 朋友圈 is offered here because the post was opened from a list.
  await expect(button(page, "朋友圈")).toBeVisible();
});

test("keeps the share sheet for another choice when one comes to nothing", async ({ page }) => {
  await openPost(page);
  await page.route("**/user/block", (route) => route.abort());
  await button(page, "分享").click();
  await button(page, "拉黑").click();
  await button(page, "确定").click();
  // The sheet has to survive the failed block, as 举报 is clicked in it next. That choice succeeds
  // and closes it.
  await expect(page.getByText("拉黑失败，请稍后重试")).toBeVisible();
  await button(page, "举报").click();
  await expect(page.getByRole("dialog", { name: "分享" })).toHaveCount(0);
});

test("looks as in the circle when a list has led to it, also after a reload", async ({ page }) => {
  await openPost(page);
  await expect(inReach(page.getByText("次使用"))).toBeVisible();
  await openAgainFromList(page);
  // The way in which the post was reached must outlast the reload, or the page would look as it
  // does after a link.
  await page.reload();
  await expect(field(page, "说点什么...")).toBeVisible();
  await expect(inReach(page.getByText("次使用"))).toHaveCount(0);
  await mark(page, "评论").click();
  await expect(page.getByLabel("评论", { exact: true })).toBeFocused();
});

test(
  "a reported post is gone at once, and what was said of it stays until it has arrived",
  {
    tag: "@own",
  },
  async ({ page }) => {
    await openPost(page);
    // One report fails with status 500, and the second attempt below goes through.
    await failOnce(page, "/newPost/report", 500);
    await button(page, "分享").click();
    await button(page, "举报").click();
    await expect(button(page, "提交")).toBeDisabled();
    await page.getByText("其他违规").click();
    await field(page, "请填写您要举报的问题").fill("照片是我的");
    await button(page, "提交").click();
    await expect(page.getByText("举报提交失败，已为你隐藏该内容")).toBeVisible();
    // The post disappears although the report has failed. Hiding it doesn't depend on the server's
    // answer.
    await expect(page.getByRole("heading", { name: TITLE })).toHaveCount(0);

    // Closing with an unsent report asks first, and going on must bring the written text back.
    await button(page, "关闭").click();
    await button(page, "继续编辑").click();
    await expect(field(page, "请填写您要举报的问题")).toHaveValue("照片是我的");
    await button(page, "重新提交").click();
    await expect(page.getByText("举报成功")).toBeVisible();
    await expect(page.getByRole("dialog")).toHaveCount(0);
  },
);

test("a post that was deleted elsewhere says so, and leaves the list", async ({ page }) => {
  await openApp(page);
  // Keeps the home page below from loading posts.
  await page.route("**/newPost/tag/post/list", (route) => route.abort());
  await page.goto("/circle/search");
  await page.getByRole("searchbox").fill(TITLE);
  await page.keyboard.press("Enter");
  const card = page.getByRole("article", { name: TITLE });
  await expect(card).toBeVisible();
  const json = { success: false, message: "帖子不存在或已删除" };
  // Set only after the search, so the list still shows the post while opening it meets the 404.
  // The card must then leave the list as well.
  await page.route(/newPost\/info$/, (route) => route.fulfill({ status: 404, json }));
  await card.click({ position: { x: 40, y: 70 } });
  await expect(page.getByText("帖子不存在或已删除")).toBeVisible();
  await expect(card).toHaveCount(0);
});

test("an open picture offers comments as soon as its post is approved", async ({
  browser,
  baseURL,
}) => {
  const { page, push } = await openAsSomebody(browser, baseURL);
  // The route reads this variable at each call, so changing it later changes the next answer. All
  // other fields stay as the server sent them.
  let is_review = 0;
  await page.route("**/api/v1/newPost/info", async (route) => {
    const response = await route.fetch();
    const { data, ...envelope } = await response.json();
    await route.fulfill({ response, json: { ...envelope, data: { ...data, is_review } } });
  });
  // Starts waiting before the page opens its socket. It is awaited before anything is pushed, as a
  // message sent without a connection wouldn't reach the page.
  const socket = nextSocket(page);
  await page.goto(`/post/${await idOf(page.request, TITLE)}`);
  await socket;
  await settle(page);
  await button(page, /^查看大图/)
    .first()
    .click();
  await settle(page);
  await expect(button(page, "说点什么...")).toHaveCount(0);
  // The new value must be set before the push, which is what makes the open page notice the
  // approval.
  is_review = 1;
  await push();
  await button(page, "说点什么...").click();
  await expect(field(page, "发条友善的评论~")).toBeFocused();
});
