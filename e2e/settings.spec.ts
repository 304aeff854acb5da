/*
 * Changes settings through the pages and checks that they last, spread to other tabs or are taken
 * back after a failure. Several tests open a second tab in the same browser context, which shares
 * the storage. Reloads separate what was stored from what the page only remembers.
 */
import { expect, test } from "@playwright/test";
import { button, failOnce, openApp, openAsNewcomer, settle } from "./person";

test("settings are kept, a change that fails is undone, and logging out ends the session", async ({
  page,
}) => {
  await openAsNewcomer(page);
  await button(page, "我的").click();
  await button(page, "设置").click();

  await button(page, "通知设置").click();
  const comments = page.getByRole("switch", { name: "评论" });
  // Waits for the server's reply before reloading, which could otherwise cut the saving short. The
  // wait starts ahead of the click that causes it.
  const saved = page.waitForResponse("**/message/config/update");
  await comments.uncheck();
  await saved;
  await page.reload();
  await expect(comments).not.toBeChecked();
  await failOnce(page, "/api/v1/user/message/config/update", 500);
  // The switch is off at this point, so the click would turn it on. The refused call must put it
  // back to off.
  await comments.click();
  await expect(page.getByText("保存失败，请重试")).toBeVisible();
  await expect(comments).not.toBeChecked();

  await page.goto("/setting");
  await settle(page);
  await button(page, "退出登录").scrollIntoViewIfNeeded();
  // With the page scrolled down to the last button, the way back must still be in view.
  await expect(button(page, "返回")).toBeInViewport();
  await button(page, "退出登录").click();
  await button(page, "确定退出").click();
  await expect(page).toHaveURL("/login");
  await page.goto("/setting");
  await expect(button(page, "登录")).toBeVisible();
  await expect(button(page, "退出登录")).toHaveCount(0);
});

/**
 * Runs in the page and returns the inline style of the root element, which carries the colour and
 * the text scale.
 */
const look = () => document.documentElement.style.cssText;

test("colour, language and text size hold in all tabs, and from the first paint", async ({
  page,
  context,
}) => {
  await openApp(page);
  // Opened before any change, so it has to take over the new look without a reload.
  const other = await context.newPage();
  await other.goto("/setting/formatsize");
  await page.goto("/setting/theme");
  await button(page, "绿色").click();
  await expect(button(page, "绿色")).toHaveAttribute("aria-pressed", "true");
  await expect.poll(() => other.evaluate(look)).toContain("--primary: ");

  // The End key moves the slider to its maximum, which is checked below as a scale of 1.5.
  await other.getByRole("slider").press("End");
  await button(other, "保存").click();
  await expect.poll(() => page.evaluate(look)).toContain("--text-scale: 1.5");

  await page.goto("/setting/language");
  await button(page, "中文(繁体)").click();
  await expect(page.getByRole("heading", { name: "語言" })).toBeVisible();
  await expect(other).toHaveTitle("瀾朵");
  await button(page, "跟隨系統").click();
  await expect(page.getByText("设置项可能需要重新启动应用才能生效")).toBeVisible();

  const chosen = await page.evaluate(look);
  // With the script files blocked, the look after the reload can only come from what the document
  // itself brings along.
  await page.route("**/*.js", (route) => route.abort());
  await page.reload();
  expect(await page.evaluate(look)).toBe(chosen);
});

test("cleaning the cache keeps the picture of an unfinished post", async ({ page, context }) => {
  await openAsNewcomer(page);
  await page.goto("/create_post");
  await settle(page);
  await button(page, "点击添加媒体 支持拍照、录制视频、选择多张图片").click();
  const chooser = page.waitForEvent("filechooser");
  await button(page, "选择图片").click();
  await (await chooser).setFiles("server/media/covers/whale-1.webp");
  await page.getByPlaceholder("请输入帖子标题...").fill("一条鲸");
  await page.getByPlaceholder("请输入帖子内容...").fill("路上看到的");

  // The cleaning runs in a second tab while the unfinished post stays open in the first, which
  // then publishes without a reload.
  const settings = await context.newPage();
  await settings.goto("/setting/cache");
  await button(settings, "清理").click();
  await expect(settings.getByText("清理完成")).toBeVisible();

  await button(page, "立即发布").click();
  await expect(page.getByText("发布成功！")).toBeVisible();
});
