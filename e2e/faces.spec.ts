/*
 * Signs a person in, puts a face from the market into the cart, checks out for free, and expects
 * to be back at the market with the face marked as owned.
 */
import { expect, test } from "@playwright/test";
import { button, newPhone, openApp, signInBySms } from "./person";

test("somebody finds a face in the market, and has it once it is bought", async ({ page }) => {
  await openApp(page);
  await button(page, "我的").click();
  await signInBySms(page, newPhone());

  await page.goto("/face/market");
  await page.getByRole("searchbox", { name: "搜索人脸" }).fill("口琴");
  await page.getByRole("button", { name: "程一诺" }).click();
  const face = page.getByRole("dialog", { name: "程一诺" });
  // Two quick clicks must leave the button as 已在购物车, since the next step finds it by that name.
  await button(page, "加入购物车").dblclick();
  await button(page, "已在购物车").click();

  await button(page, "立即结算").click();
  await button(page, "免费领取").click();
  await button(page, "确定").click();
  await expect(page).toHaveURL("/face/market");
  await expect(face.getByText("已拥有")).toBeVisible();
});
