/*
 * Opens shared posts by their address, as a visitor who follows a link would. It covers turning
 * pictures, full screen, posts that are missing or of the wrong kind, a retry, and the ways into
 * the app. Sample posts supply the content, while a faked reply and a faked browser event create
 * the rarer cases.
 */
import { expect, test } from "@playwright/test";
import { button } from "./person";

/**
 * A post with nine pictures, which also serves as the wrong kind for the video page.
 */
const PICTURES = "circle-19";
const WIDE_VIDEO = "sample-132";

test("turns a shared post's pictures, and counts them", async ({ page }) => {
  await page.goto(`/image/${PICTURES}`);
  await expect(page.getByText("1 / 9")).toBeVisible();
  const { width, height } = page.viewportSize()!;
  // Swipes left from 80% to 20% of the width: on a screen 400 wide, from 320 to 80. The five steps
  // make it a drag rather than a single jump.
  await page.mouse.move(width * 0.8, height / 2);
  await page.mouse.down();
  await page.mouse.move(width * 0.2, height / 2, { steps: 5 });
  await page.mouse.up();
  await expect(page.getByText("2 / 9")).toBeVisible();
});

test("has a wide video fill the screen", async ({ page }) => {
  await page.goto(`/video/${WIDE_VIDEO}`);
  await button(page, "查看全屏").click();
  await button(page, "退出全屏").click();
  await expect(button(page, "退出全屏")).toHaveCount(0);
  await expect(page.getByRole("heading")).toBeVisible();
});

// The last two rows swap the kinds, so the post exists but doesn't fit the page.
for (const [address, problem] of [
  ["/video/gone", "帖子不存在或已删除"],
  [`/video/${PICTURES}`, "该帖子不是视频内容"],
  [`/image/${WIDE_VIDEO}`, "该帖子不是图片内容"],
] as const)
  test(`says what is wrong with ${address}`, async ({ page }) => {
    await page.goto(address);
    await expect(page.getByRole("heading", { name: "加载失败" })).toBeVisible();
    await expect(page.getByText(problem, { exact: true })).toBeVisible();
  });

test("leads from a deleted post into the app", async ({ page }) => {
  await page.goto("/video/gone");
  await button(page, "打开").click();
  await button(page, "打开应用").click();
  await button(page, "同意").click();
  await expect(page).toHaveURL("/home");
});

test("loads a shared post at the second attempt", async ({ page }) => {
  const call = "**/api/v1/newPost/info";
  await page.route(call, (route) => route.fulfill({ status: 403, json: { message: "稍后再来" } }));
  await page.goto(`/image/${PICTURES}`);
  await expect(page.getByText("稍后再来")).toBeVisible();
  // Removes the refusal, so that the retry reaches the server.
  await page.unroute(call);
  await button(page, "重试").click();
  await expect(page.getByText("1 / 9")).toBeVisible();
});

test("installs the app where the browser offers it, and else says how", async ({ page }) => {
  await page.goto(`/image/${PICTURES}`);
  await expect(page.getByText("1 / 9")).toBeVisible();
  // The browser decides by itself when to offer an installation, so the page gets an imitation of
  // the event with a prompt that is accepted at once.
  await page.evaluate(() => {
    const offer = { prompt: async () => ({ outcome: "accepted" }) };
    dispatchEvent(Object.assign(new Event("beforeinstallprompt"), offer));
  });
  await button(page, "打开").click();
  await button(page, "下载应用").click();
  await expect(page.getByText("浏览器正在安装澜朵")).toBeVisible();
  // The offer was used up by the first click, so now the instructions must appear.
  await button(page, "下载应用").click();
  await expect(page.getByText("添加到主屏幕")).toBeVisible();
});
