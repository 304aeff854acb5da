import { expect, type Page, test } from "@playwright/test";
import { button, newPhone, openApp, signInBySms } from "./person";

test.beforeEach(async ({ page }) => {
  await openApp(page);
  await page.goto("/login");
  await signInBySms(page, newPhone());
});

const openFirstVideo = (page: Page) =>
  page.locator("article[data-video=true] button").first().tap();

/** A quick finger that goes up by a third of the screen. */
async function swipe(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", y?: number) =>
    session.send("Input.dispatchTouchEvent", { type, touchPoints: y ? [{ x: 195, y }] : [] });
  await touch("touchStart", 620);
  for (const y of [560, 480, 400, 320]) await touch("touchMove", y);
  await touch("touchEnd");
}

/** The videos that play, and where each has come to. */
const playing = (page: Page) =>
  page.evaluate(() =>
    [...document.querySelectorAll("video")]
      .filter((video) => !video.paused && video.currentTime > 0)
      .map(({ currentSrc, currentTime }) => ({ url: currentSrc, position: currentTime })),
  );

async function theOneThatPlays(page: Page) {
  await expect.poll(async () => (await playing(page)).length).toBe(1);
  return (await playing(page))[0]!;
}

test("plays one video at a time, with few players for many videos", async ({ page }) => {
  await openFirstVideo(page);
  const titles = new Set<string | null>();
  for (let count = 0; count < 12; count++) {
    await theOneThatPlays(page);
    const shown = page.locator("article:has(video):not([inert] *)");
    titles.add(await shown.getAttribute("aria-label"));
    await swipe(page);
    await page.waitForTimeout(300);
  }
  expect(titles.size).toBe(12);
  expect(await page.locator("video").count()).toBeLessThanOrEqual(4);
});

test("stops under another page, and goes on where it was", async ({ page }) => {
  await openFirstVideo(page);
  const before = await theOneThatPlays(page);
  await button(page, "搜索").last().tap();
  await expect.poll(() => playing(page)).toEqual([]);
  await page.goBack();
  const after = await theOneThatPlays(page);
  expect(after.url).toBe(before.url);
  expect(after.position).toBeGreaterThanOrEqual(before.position);
});

test("gets a video by itself that didn't come at first", async ({ page }) => {
  const isVideo = /\/media\/films\/.*\.(mp4|m3u8)/;
  await page.route(isVideo, (route) => route.abort());
  await openFirstVideo(page);
  await page.waitForTimeout(1000);
  expect(await playing(page)).toEqual([]);
  await page.unroute(isVideo);
  await theOneThatPlays(page);
});
