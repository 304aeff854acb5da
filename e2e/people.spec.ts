import { expect, type Page, test } from "@playwright/test";
import { button, newPhone, openApp, settle, signInBySms } from "./person";

const people = (page: Page) => page.getByRole("listitem");

test("lets the user follow somebody, give them another name, and block them", async ({ page }) => {
  await openApp(page);
  await button(page, "圈子").click();
  await signInBySms(page, newPhone());
  await settle(page);
  const card = page.getByRole("feed", { name: "最热" }).getByRole("article").first();
  const name = await card.locator("header strong").innerText();
  await card.locator("header button").first().click();

  const home = page.getByRole("main", { name: "个人主页" });
  await expect(home.getByRole("heading", { name })).toBeVisible();
  await expect(home.getByRole("article").filter({ hasText: name }).first()).toBeVisible();
  const fans = home.getByText(/粉丝$/);
  await expect(fans).toHaveText(/^\d/);
  const before = parseInt(await fans.innerText());
  await button(page, "+ 关注").click();
  await expect(fans).toHaveText(`${before + 1} 粉丝`);
  await page.goBack();
  await expect(card.getByRole("button", { name: "已关注" })).toBeVisible();

  await page.goto("/follow-list");
  await expect(page.getByText("我的关注（1人）")).toBeVisible();
  await page.getByLabel(`更多：${name}`).click();
  await button(page, "设置备注名").click();
  await page.getByRole("textbox", { name: "设置备注名" }).fill("老朋友");
  await button(page, "确定").click();
  await expect(people(page).filter({ hasText: "老朋友" })).toBeVisible();
  await settle(page);
  await page.reload();
  await people(page).filter({ hasText: "老朋友" }).getByRole("button").first().click();

  await home.getByRole("button", { name: "更多" }).click();
  await button(page, "拉黑").click();
  await button(page, "确认").click();
  await expect(home).toHaveCount(0);
  await expect(page.getByText("我的关注（0人）")).toBeVisible();
  await expect(people(page).filter({ hasText: name })).toHaveCount(0);
  await settle(page);
  await page.goto("/home");
  await button(page, "圈子").click();
  await expect(page.getByRole("article").first()).toBeVisible();
  await expect(page.getByRole("article").filter({ hasText: name })).toHaveCount(0);
});
