/*
 * Walks through the script market, first as a guest who puts a free script into the cart, then as
 * a member who imports a script of their own and opens it in the director.
 */
import { expect, test } from "@playwright/test";
import { button, openApp, settle, signInByPassword } from "./person";

test("a script is found by its genre, put into the cart, and one's own is imported and opened", async ({
  page,
}) => {
  await openApp(page);
  await page.goto("/market");
  await button(page, "喜剧").click();
  // The script is now in two lists.
  const found = page.getByRole("button", { name: /合租守则第七条/ });
  await expect(found).toHaveCount(2);
  await found.last().click();
  await settle(page);
  // A double tap must still end with the script in the cart, and the reload shows that this
  // outlives the page.
  await button(page, "免费获取").dblclick();
  await expect(button(page, "去购物车免费领取")).toBeVisible();
  await page.reload();
  await expect(button(page, "去购物车免费领取")).toBeVisible();

  await page.goto("/login");
  await signInByPassword(page, "13800000001", "nimbo2025");
  await expect(page).toHaveURL("/home");
  await page.goto("/market");
  // The pattern wants the title followed by 我的剧本, which picks the member's own entry.
  await page.getByRole("button", { name: /灯塔来信.*我的剧本/ }).click();
  await settle(page);
  await button(page, "导入剧本").click();
  await button(page, "确定导入").click();
  await button(page, "打开剧本").click();
  await expect(page).toHaveURL("/director/script-creation");
  await expect(page.getByText("灯塔来信").last()).toBeVisible();
});
