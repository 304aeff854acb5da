/*
 * Buys points and a membership through a cashier that opens in a window of its own. Each test
 * starts as a newcomer with a balance of 0, so a later balance shows exactly what was paid for.
 * The helpers pair an action with the window event it causes, and the tests then check how the
 * app's page reacts when the cashier is paid, cancelled or blocked.
 */
import { expect, type Page, test } from "@playwright/test";
import { button, openAsNewcomer, settle } from "./person";

async function choose(page: Page, points: number): Promise<void> {
  await page.getByRole("button", { name: `积分 ${points}` }).click();
  await page.getByRole("button", { name: /立即充值/ }).click();
}

async function goToCashier(page: Page, by: string): Promise<Page> {
  // The wait for the window starts along with the tap, since the window may open before the click
  // is reported as done.
  const [cashier] = await Promise.all([page.waitForEvent("popup"), button(page, by).click()]);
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
  // Begins before the tap, so the closing can't be missed. As errors of the tap are ignored, this
  // event is the proof that it worked.
  const closed = cashier.waitForEvent("close");
  await button(cashier, "返回澜朵")
    .click()
    .catch(() => {});
  await closed;
}

async function payAt(cashier: Page): Promise<void> {
  await cashier.getByRole("button", { name: /确认支付/ }).click();
  await goBackToApp(cashier);
}

async function turnBack(page: Page, cashier: Page): Promise<void> {
  await button(cashier, "取消支付").click();
  await goBackToApp(cashier);
  await expect(page.getByText("支付失败")).toBeVisible();
}

test("a person turns back twice, buys points in another way, and finds them in the records", async ({
  page,
}) => {
  await choose(page, 220);
  await turnBack(page, await goToCashier(page, "支付宝"));
  await turnBack(page, await goToCashier(page, "重新支付"));
  await button(page, "取消").click();
  // The two orders cancelled before must not get in the way of a third one by another means of
  // payment.
  await payAt(await goToCashier(page, "微信支付"));
  await expect(page.getByText("220积分已到账")).toBeVisible();
  await button(page, "我知道了").click();
  await expect(balance(page)).toHaveText("220");

  await button(page, "积分明细").click();
  // Exactly one entry may exist, so neither of the cancelled attempts has been booked.
  await expect(page.getByRole("listitem").filter({ hasText: "+220" })).toHaveCount(1);
});

test("points arrive although the dialog was closed and the app reloaded before they were paid", async ({
  page,
}) => {
  // Chrome may not send "animationend" while the cashier's window opens. The sheet must still close.
  await page.evaluate(() =>
    addEventListener("animationend", (event) => event.stopPropagation(), true),
  );
  await choose(page, 100);
  const cashier = await goToCashier(page, "支付宝");
  await button(page, "取消").click();
  await settle(page);
  // The reload drops everything the page held in memory while the payment is still open in the
  // other window.
  await page.reload();
  await expect(balance(page)).toHaveText("0");
  // Nobody returns to the app through the cashier here, so the app has to notice the payment
  // without that step.
  await cashier.getByRole("button", { name: /确认支付/ }).click();
  await expect(page.getByText("支付成功")).toBeVisible();
  await expect(balance(page)).toHaveText("100");
});

test("a tap opens the cashier's page that the browser has blocked", async ({ page }) => {
  await page.evaluate(() => {
    const { open } = window;
    // Fails for one call only and returns null, as a blocked window does. It puts the real
    // function back first, so the next tap can open the cashier.
    window.open = () => {
      window.open = open;
      return null;
    };
  });
  await choose(page, 100);
  await button(page, "支付宝").click();
  await expect(page.getByText("支付页面未打开")).toBeVisible();
  const cashier = await goToCashier(page, "去支付");
  await expect(cashier.getByText("9.90").first()).toBeVisible();
});

test("a paid membership shows its benefits by itself", async ({ page }) => {
  await page.goto("/member/vip");
  await button(page, "立即购买").click();
  await payAt(await goToCashier(page, "支付宝"));
  // The benefits page isn't opened or reloaded by the test after the payment, so the remaining
  // days must appear without help.
  await expect(page.getByText(/^剩余 \d+ 天$/)).toBeVisible();
});
