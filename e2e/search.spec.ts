/*
 * Searches as a user would and checks which results, history entries and spoken messages appear.
 * The first test delays one answer to bring the replies out of order, then signs in as someone
 * else to see that the history is empty. The second follows a playing video from the list to its
 * own page and back.
 */
import { expect, type Page, type Route, test } from "@playwright/test";
import { button, inReach, newPhone, openApp, openAsNewcomer, settle, signInBySms } from "./person";

const SEARCH = "/api/v1/newPost/search/list/new";

const field = (page: Page) => page.getByRole("searchbox", { name: "搜索作品" });

async function find(page: Page, keyword: string) {
  await field(page).fill(keyword);
  await field(page).press("Enter");
}

test("on a slow connection only the results of the last search show, and no other user sees its words", async ({
  page,
}) => {
  await openAsNewcomer(page);
  await button(page, "搜索").click();
  await settle(page);

  // Holds back the first search, so that its answer comes last.
  const held: Route[] = [];
  // push returns the new length, so the first request gets 1 and is left hanging, while later ones
  // get 2 or more and go on.
  await page.route(`**${SEARCH}`, (route) => (held.push(route) > 1 ? route.continue() : undefined));
  // Both searches use the same address, so only the keyword tells their replies apart.
  const late = page.waitForResponse(
    (reply) => reply.url().endsWith(SEARCH) && reply.request().postDataJSON().keyword === "鲸",
  );
  await find(page, "鲸");
  // The second search must not start before the first is held, or the wrong one might be caught.
  await expect.poll(() => held.length).toBe(1);
  await find(page, "林晚晴");
  const strip = page.getByRole("region", { name: "相关用户" });
  await expect(strip.getByText("林晚晴")).toBeVisible();
  await held[0]!.continue();
  await (await late).finished();
  // Gives the page time to draw the late results if it wrongly would; their absence alone would
  // pass too early.
  await page.waitForTimeout(200);
  const whales = page.getByRole("feed").getByText("鲸");
  await expect(whales).toHaveCount(0);

  await page.reload();
  await expect(strip.getByText("林晚晴")).toBeVisible();
  await button(page, "清空").click();
  // The latest search comes first.
  await expect(page.getByRole("listitem")).toHaveText(["林晚晴", "鲸"]);
  await button(page, "鲸").click();
  await expect(whales.first()).toBeVisible();
  const news = page.getByRole("status");
  await expect(news.getByText("已显示搜索结果")).toBeAttached();
  await find(page, "没有人写过的词");
  await expect(news.getByText("搜索结果为空")).toBeAttached();

  await page.goto("/login");
  await signInBySms(page, newPhone());
  await button(page, "搜索").click();
  await expect(page.getByText("暂无搜索记录")).toBeVisible();
});

test("a video found in the circle plays on in the list after it was opened, and stops when another list is chosen", async ({
  page,
}) => {
  await openApp(page);
  await page.goto("/circle/search");
  await find(page, "夜");
  await button(page, "视频").click();
  const card = page.getByRole("feed", { name: "视频" }).getByRole("article").first();
  await card.getByRole("button", { name: "播放视频" }).click();
  const watched = inReach(page.locator("main article video"));
  const seconds = () => watched.evaluate((video: HTMLVideoElement) => video.currentTime);
  // A time above zero proves that the video really plays.
  await expect.poll(seconds).toBeGreaterThan(0);
  await settle(page);
  await page.goBack();
  await expect(card.locator("video")).toHaveJSProperty("paused", false);

  await button(page, "图文").click();
  await button(page, "视频").click();
  // Choosing another list and returning must leave the card without its player.
  await expect(card.locator("video")).toHaveCount(0);
});
