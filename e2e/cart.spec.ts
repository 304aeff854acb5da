/*
 * Puts two faces into the cart, one free and one to be paid for, and settles them in one order.
 * The free one succeeds at once, while the other waits for the cashier, which opens in a popup.
 */
import { expect, type Page, test } from "@playwright/test";
import { button, openAsNewcomer, settle } from "./person";

async function addFace(page: Page, name: string): Promise<void> {
  await button(page, new RegExp(name)).first().click();
  await button(page, "加入购物车").click();
  await button(page, "关闭").click();
  await settle(page);
}

test("a person orders a free and a paid face together, and pays after a reload", async ({
  page,
}) => {
  await openAsNewcomer(page);
  await page.goto("/face/market");
  await addFace(page, "周念");
  await addFace(page, "沈云舟");

  await page.getByRole("button", { name: "购物车，2件商品" }).click();
  await button(page, "立即结算").click();
  // The wait for the popup has to begin before the click that opens it.
  const [cashier] = await Promise.all([
    page.waitForEvent("popup"),
    button(page, "立即支付").click(),
  ]);
  await expect(cashier.getByText("9.90").first()).toBeVisible();
  await button(page, "取消").click();
  await expect(page.getByText("成功 1 件，待支付 1 件")).toBeVisible();

  await settle(page);
  await page.reload();
  await expect(page.getByText("共 1 件商品")).toBeVisible();
  // The reloaded page has to notice by itself that the popup's payment went through.
  await cashier.getByRole("button", { name: /确认支付/ }).click();
  await expect(page.getByText("购物车是空的")).toBeVisible();
  await button(page, "去购物").click();
  await expect(page.getByRole("button", { name: /沈云舟.*已拥有/ })).toBeVisible();
});
