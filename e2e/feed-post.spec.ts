import { expect, type Page, test } from "@playwright/test";
import { button, newPhone, openApp, signInBySms } from "./person";

const POST = "/post/sample-105";
const TITLE = "在舟山慢慢走三天｜本地人版";

/** As somebody who was never here. */
async function openPost(page: Page): Promise<void> {
  await openApp(page);
  await page.goto("/login");
  await signInBySms(page, newPhone());
  await page.goto(POST);
  await expect(page.getByRole("heading", { name: TITLE })).toBeVisible();
}

const mark = (page: Page, name: string) =>
  page.getByRole("button", { name: new RegExp(`^${name} \\d`) });
const likeOf = (page: Page) => page.locator("form").getByRole("button", { name: /^赞 / });

test("keeps what a person does with a post", async ({ page }) => {
  // Another run may have left one like it.
  const comment = `明年也去 ${Date.now()}`;
  await openPost(page);
  await likeOf(page).click();
  await mark(page, "收藏").click();
  await button(page, "关注").click();
  await page.getByLabel("评论", { exact: true }).fill(comment);
  await button(page, "发送").click();
  await expect(page.getByText("评论已发布")).toBeVisible();

  await page.reload();
  await expect(likeOf(page)).toHaveAttribute("aria-pressed", "true");
  await expect(mark(page, "收藏")).toHaveAttribute("aria-pressed", "true");
  await expect(button(page, "已关注")).toBeVisible();
  await expect(page.getByRole("article").getByText(comment)).toBeVisible();
});

test("takes a like back that doesn't reach the server", async ({ page }) => {
  await openPost(page);
  await page.route("**/posts/interactions", (route) => route.abort());
  await likeOf(page).click();
  await expect(page.getByRole("status")).not.toBeEmpty();
  await expect(likeOf(page)).toHaveAttribute("aria-pressed", "false");
});

test("likes by a double tap, and opens a picture by a single one", async ({ page }) => {
  await openPost(page);
  const picture = button(page, "查看大图 1/3");
  await picture.dblclick();
  await picture.dblclick();
  await expect(likeOf(page)).toHaveAttribute("aria-pressed", "true");
  await expect(button(page, "还原大小")).toHaveCount(0);
  await page.waitForTimeout(400);
  await picture.click();
  await expect(button(page, "还原大小")).toBeVisible();
});

test("a reported post is gone at once", async ({ page }) => {
  await openPost(page);
  await button(page, "分享").click();
  await button(page, "举报").click();
  await expect(button(page, "提交")).toBeDisabled();
  await page.getByText("其他违规").click();
  await button(page, "提交").click();
  await expect(page.getByText("举报成功")).toBeVisible();
  await expect(page.getByRole("heading", { name: TITLE })).toHaveCount(0);
});
