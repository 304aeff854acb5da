import { expect, type Page, test } from "@playwright/test";
import { button, openAsNewcomer, settle } from "./person";

async function order(page: Page, points: number): Promise<void> {
  await page.getByRole("button", { name: `积分 ${points}` }).click();
  await page.getByRole("button", { name: /立即充值/ }).click();
  await button(page, "支付宝").click();
}

async function orderAndGo(page: Page, points: number): Promise<Page> {
  const [cashier] = await Promise.all([page.waitForEvent("popup"), order(page, points)]);
  return cashier;
}

const balance = (page: Page) => page.getByRole("main").locator("section strong").first();

test.beforeEach(async ({ page }) => {
  await openAsNewcomer(page);
  await page.goto("/recharge/center");
  await expect(balance(page)).toHaveText("0");
});

/** The tap closes the cashier's window, which may be reported as a failed click. */
async function goBackToApp(cashier: Page) {
  const closed = cashier.waitForEvent("close");
  await button(cashier, "返回澜朵")
    .click()
    .catch(() => {});
  await closed;
}

test("a person buys points, turns back once, and finds both in the records", async ({ page }) => {
  const first = await orderAndGo(page, 220);
  await button(first, "取消支付").click();
  await goBackToApp(first);
  await expect(page.getByText("支付已取消")).toBeVisible();

  const [second] = await Promise.all([
    page.waitForEvent("popup"),
    button(page, "重新支付").click(),
  ]);
  await second.getByRole("button", { name: /确认支付/ }).click();
  await goBackToApp(second);
  await expect(page.getByText("220积分已到账")).toBeVisible();
  await button(page, "我知道了").click();
  await expect(balance(page)).toHaveText("220");

  await button(page, "积分明细").click();
  await expect(page.getByRole("listitem").filter({ hasText: "+220" })).toHaveCount(1);
});

test("points arrive although the dialog was closed and the app reloaded before they were paid", async ({
  page,
}) => {
  // Chrome may not send "animationend" while the cashier's window opens. The sheet must still close.
  await page.evaluate(() =>
    addEventListener("animationend", (event) => event.stopPropagation(), true),
  );
  const cashier = await orderAndGo(page, 100);
  await button(page, "取消").click();
  await settle(page);
  await page.reload();
  await expect(balance(page)).toHaveText("0");
  await cashier.getByRole("button", { name: /确认支付/ }).click();
  await expect(page.getByText("支付成功")).toBeVisible();
  await expect(balance(page)).toHaveText("100");
});

test("a tap opens the cashier's page that the browser has blocked", async ({ page }) => {
  await page.evaluate(() => {
    const { open } = window;
    window.open = () => {
      window.open = open;
      return null;
    };
  });
  await order(page, 100);
  await expect(page.getByText("支付页面未打开")).toBeVisible();
  const [cashier] = await Promise.all([page.waitForEvent("popup"), button(page, "去支付").click()]);
  await expect(cashier.getByText("9.90").first()).toBeVisible();
});
