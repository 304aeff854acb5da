/*
 * Covers a person's own page: works, drafts and likes, the colour of the browser's bar, swiping
 * between lists, the speed of the tabs and the loading of the avatar. Works are published through
 * the API with the token the app itself uses, whereas drafts and likes are made by tapping.
 * Several tests catch a state that lasts only a moment, so the wait or the check is placed before
 * the step that ends it.
 */
import { expect, type Page, test } from "@playwright/test";
import {
  button,
  inReach,
  newPhone,
  openApp,
  openAsAuthor,
  passReview,
  press,
  settle,
  signInByPassword,
  signInBySms,
} from "./person";

const COVER = "/media/pictures/sea.webp";

/**
 * The first button inside the article that has this title. Locators are looked up anew at each
 * use, so a card may be asked for after the list has changed.
 */
const card = (page: Page, title: string) =>
  inReach(page.getByRole("article")).filter({ hasText: title }).getByRole("button").first();

async function arriveWithWorks(page: Page, titles: readonly string[]): Promise<void> {
  await page.goto("/login");
  // The token is picked from the first request of the app that carries one. Listening starts
  // before the sign-in, so that request can't be missed.
  const signed = page.waitForRequest((request) => "authorization" in request.headers());
  await signInBySms(page, newPhone());
  const { authorization = "" } = (await signed).headers();
  const publish = async (title: string): Promise<string> => {
    const picture = { content_type: "IMAGE_SET", cover_url: COVER, video_url: [] };
    const data = { ...picture, title, description: title, type: 2 };
    const options = { headers: { authorization }, data };
    const reply = await page.request.post("/api/v1/newPost/create", options);
    // Fails with the server's whole reply in view, rather than later on a post_id that isn't
    // there.
    expect(await reply.json()).toMatchObject({ success: true });
    return (await reply.json()).data.post_id;
  };
  // The works are created at the same time, so their order is open. The tests therefore find them
  // by title; the reviews then follow one by one.
  const ids = await Promise.all(titles.map(publish));
  for (const id of ids) await passReview(page.request, id);
}

async function saveDraft(page: Page, title: string): Promise<void> {
  await page.goto("/create_post");
  await page.getByPlaceholder("请输入帖子标题...").fill(title);
  await settle(page);
  await page.getByRole("button", { name: "点击添加媒体" }).click();
  const choosing = page.waitForEvent("filechooser");
  await button(page, "选择图片").click();
  await (await choosing).setFiles("server/media/covers/whale-1.webp");
  await expect(button(page, "查看图片1")).toBeEnabled();
  await settle(page);
  // Steps back without waiting for a navigation, since the page answers with a choice that offers
  // to save the draft.
  await page.evaluate(() => history.back());
  await button(page, "存草稿").click();
  await expect(page.getByText("已保存到草稿箱")).toBeVisible();
  await settle(page);
}

test("a person finds works, drafts and likes again, and the next user of the phone finds none of them", async ({
  page,
}) => {
  await openApp(page);
  await arriveWithWorks(page, ["海边", "山里", "城里"]);
  await saveDraft(page, "写到一半");

  await page.goto("/");
  await button(page, "我的").click();
  await expect(card(page, "海边")).toBeVisible();
  await button(page, "管理").click();
  // Taps the circle in the corner of the card, as people do.
  const { width } = (await card(page, "海边").boundingBox())!;
  // Measured from the card's own width: on a card 170 wide the tap lands at 154, 16 from the right
  // and the top. The next card is tapped in its middle, and both ways must select, hence two.
  await card(page, "海边").click({ position: { x: width - 16, y: 16 } });
  await card(page, "城里").click();
  await expect(page.getByText("已选：2个")).toBeVisible();
  await button(page, "删除").click();
  // Looked up inside the dialog, because the page behind it has a button of the same name.
  await page.getByRole("dialog").getByRole("button", { name: "删除" }).click();
  await expect(page.getByText("删除成功")).toBeVisible();
  await expect(card(page, "海边")).toHaveCount(0);
  await expect(card(page, "山里")).toBeVisible();

  // The second tap must not reach the page below the sheet.
  await button(page, "分享主页").click();
  await page.getByRole("dialog", { name: "分享" }).getByRole("button", { name: "取消" }).dblclick();
  await button(page, "草稿箱").click();
  await card(page, "写到一半").click();
  await expect(page.getByPlaceholder("请输入帖子标题...")).toHaveValue("写到一半");
  await settle(page);
  await page.evaluate(() => history.back());
  await button(page, "存草稿").click();

  await button(page, "赞过").click();
  await expect(page.getByText("还没有点赞任何内容")).toBeVisible();
  await button(page, "首页").click();
  const liked = inReach(page.getByRole("article")).last();
  const name = await liked.getByRole("button").first().getAttribute("aria-label");
  // The label of a video ends in "，视频", which is not part of the title: "海浪，视频" becomes "海浪".
  // Other labels stay as they are.
  const title = name!.replace("，视频", "");
  await liked.getByRole("button", { name: /^赞/ }).click();
  await button(page, "我的").click();
  await expect(card(page, title)).toBeVisible();
  await page.reload();
  await button(page, "赞过").click();
  await expect(card(page, title)).toBeVisible();

  // Another person signs in within the same browser, so whatever the first one left on the device
  // is still there and must not be shown.
  await page.goto("/login");
  await signInBySms(page, newPhone());
  await button(page, "我的").click();
  await expect(page.getByText("还没有发布作品")).toBeVisible();
  await button(page, "草稿箱").click();
  await expect(page.getByText("暂无草稿")).toBeVisible();
});

test("the browser's bar is dark like the profile's header, but only while that header shows", async ({
  page,
}) => {
  const bar = page.locator("meta[name=theme-color]");
  await openAsAuthor(page);
  await expect(bar).toHaveAttribute("content", "#181117");
  await button(page, "模板中心").click();
  // The attribute is compared as text, so the notation counts too: hexadecimal for the dark
  // header, rgb() elsewhere.
  await expect(bar).toHaveAttribute("content", "rgb(255, 255, 255)");
  await settle(page);
  await page.goBack();
  await expect(bar).toHaveAttribute("content", "#181117");
  await button(page, "首页").click();
  await expect(bar).toHaveAttribute("content", "rgb(255, 255, 255)");
});

test("a first swipe shows the top of the next list, however far down this one is", async ({
  page,
}) => {
  await openAsAuthor(page);
  const lists = page.getByRole("main").locator("[class*=body] > [class*=strip] > *");
  const firstCard = (tab: number) => lists.nth(tab).locator("article").first();
  await expect(firstCard(0)).toBeVisible();
  await settle(page);
  await page.mouse.move(195, 600);
  // A turn of the wheel may come to nothing while the page is busy, so it is repeated until the
  // first card is out of view. The short timeout keeps each attempt brief.
  await expect(async () => {
    await page.mouse.wheel(0, 900);
    await expect(firstCard(0)).not.toBeInViewport({ timeout: 1000 });
  }).toPass();
  // Moves from x 340 to 230, 110 to the left, and holds there. The next list is checked before the
  // lift, while the swipe is still going on.
  const lift = await press(
    page,
    [340, 300, 260, 230].map((x) => ({ x, y: 600 })),
  );
  await expect(firstCard(1)).toBeInViewport();
  await lift();
});

test("the other tabs open complete once the app has been at rest", async ({ page }) => {
  await openAsAuthor(page);
  // The code of the last tab, which the app loads ahead of time.
  const last = page.waitForRequest(/\/MyPage-.*\.js$/);
  // Loads the app afresh and then waits for that code to be requested, so the tap below meets an
  // app that has already begun to load ahead.
  await page.goto("/");
  await last;
  // Runs inside the page, frame by frame, to catch the first moment the home title is gone.
  // Polling from outside could miss a tab that opens empty and fills in shortly after.
  const firstTitles = await button(page, /消息$/).evaluate(async (tab: HTMLElement) => {
    const [home] = document.querySelectorAll("h1");
    tab.click();
    const isSeen = { visibilityProperty: true };
    while (home!.checkVisibility(isSeen)) await new Promise(requestAnimationFrame);
    const titles = [...document.querySelectorAll("h1")];
    return titles
      .filter((title) => title.checkVisibility(isSeen))
      .map((title) => title.textContent);
  });
  expect(firstTitles).toEqual(["消息"]);
});

test("a small copy of a picture shows until the whole one has loaded", async ({ page }) => {
  const avatar = button(page, "更换头像").locator("img").first();
  const hasPixels = () => avatar.evaluate((image: HTMLImageElement) => image.naturalWidth > 0);
  await openApp(page);
  await button(page, "我的").click();
  // This user's avatar lies in the storage, which makes small copies.
  await signInByPassword(page, "13800000002", "nimbo2025");
  await expect.poll(hasPixels).toBe(true);

  // Cutting off the query turns the copy's address into that of the whole picture: "a.png?x=1"
  // becomes "a.png".
  const [whole = ""] = (await avatar.getAttribute("src"))!.split("?");
  const asked = page.waitForRequest(whole);
  // Neither answers nor aborts, so the whole picture stays on its way for good. The avatar must
  // show pixels all the same, which then come from the small copy.
  await page.route(whole, () => {});
  await button(page, "更换头像").click();
  await asked;
  await expect.poll(hasPixels).toBe(true);
});
