/*
 * Spends a newcomer's check-in reward on a draw or an exchange and compares what the page reports
 * with what the server has done. Each test starts on the check-in page, before the reward is
 * taken. Two tests follow a draw that the server answers; the loop then runs the same two failures
 * against a draw and an exchange, telling a request that never arrived from one whose answer was
 * lost.
 */
import { expect, type Page, test } from "@playwright/test";
import { button, openAsNewcomer, pay, settle } from "./person";

const dialog = (page: Page, name: string) => page.getByRole("dialog", { name });
/** Waits for the prizes, without which a tap draws nothing. */
const prizesCome = (page: Page) => page.getByText(/剩余抽奖机会：\d/).waitFor();

test.beforeEach(async ({ page }) => {
  await openAsNewcomer(page);
  await page.goto("/check-in");
});

test("a newcomer checks in, draws with the reward and finds the prize that the server gave", async ({
  page,
}) => {
  await button(page, "立即签到").click();
  await expect(dialog(page, "签到成功")).toContainText("+100");
  await button(page, "去抽奖").click();
  await prizesCome(page);

  // Listening begins before the tap, and the prize is read from the answer because the draw's
  // result can't be known beforehand.
  const answer = page.waitForResponse("**/draw/draw");
  await pay(page.getByRole("button", { name: "立即抽奖" }));
  const { prize, knowledge_balance: balance } = (await (await answer).json()).data;
  const won = dialog(page, "手气不错呦～");
  // A prize with a value of 50 must appear as "+50"; one without a value by its name.
  await expect(won).toContainText(prize.value ? `+${prize.value}` : prize.name);
  await won.getByLabel("关闭").click();
  await expect(page.getByText(/抽中/)).toHaveCount(1);
  await expect(page.getByText(`我的学识值：${balance}`)).toBeVisible();

  await settle(page);
  await page.goBack();
  await expect(button(page, "今日已签到")).toBeDisabled();
});

test("leaving during the draw keeps the prize, and shows no dialog later", async ({ page }) => {
  await button(page, "立即签到").click();
  await button(page, "去抽奖").click();
  await prizesCome(page);
  await pay(page.getByRole("button", { name: "立即抽奖" }));
  await expect(page.locator("[data-running=true]")).toBeVisible();
  await button(page, "规则").click();
  await expect(page.getByText("二、奖品发放")).toBeVisible();
  await settle(page);
  await page.goBack();
  await expect(page.getByText(/抽中/)).toHaveCount(1);
  // A count of zero would pass at once, so a late dialog is first given time to appear.
  await page.waitForTimeout(4000);
  await expect(page.getByRole("dialog")).toHaveCount(0);
});

for (const { what, path, opener, action, success } of [
  {
    what: "a draw",
    path: "**/draw/draw",
    opener: "去抽奖",
    action: "立即抽奖",
    success: "手气不错呦～",
  },
  {
    what: "an exchange",
    path: "**/points/exchange",
    opener: "关闭",
    action: "去兑换",
    success: "兑换成功",
  },
]) {
  // Takes the reward and opens the right place, but returns the paying tap instead of doing it, so
  // that a test can set its routes in between.
  async function getReady(page: Page): Promise<() => Promise<void>> {
    await button(page, "立即签到").click();
    await dialog(page, "签到成功").getByRole("button", { name: opener }).click();
    if (opener === "去抽奖") await prizesCome(page);
    return () => pay(button(page, new RegExp(action)).first());
  }

  test(`${what} whose answer was lost is reported as done once the server has counted it, and no sooner`, async ({
    page,
  }) => {
    const act = await getReady(page);
    // Without `times`, since the runner may lose the next request when a route ends by itself.
    await page.route(path, (route) => route.abort());
    await act();
    await expect(page.getByText(/无法连接服务器|兑换失败/)).toBeVisible();

    // The server carries out this request and only its answer is dropped. This route was added
    // later, so it takes precedence over the one above.
    await page.route(path, (route) => route.fetch().then(() => route.abort()));
    await act();
    await expect(dialog(page, success)).toBeVisible({ timeout: 10_000 });
  });

  test(`${what} that failed isn't mistaken for one on another device`, async ({ page }) => {
    const act = await getReady(page);
    const failure = page.getByText(/无法连接服务器|兑换失败/);
    await page.route(path, (route) => route.abort());
    const [sent] = await Promise.all([page.waitForRequest(path), act()]);
    await expect(failure).toBeVisible();
    // The first message has to go, or the last check would find it instead of a new one.
    await expect(failure).toBeHidden({ timeout: 10_000 });

    // Repeats the request under another key, so that the server counts it as a separate act.
    // Requests made through page.request don't pass the page's routes, so this one arrives
    // although the page's own are still cut off.
    const headers = { ...sent.headers(), "idempotency-key": "elsewhere" };
    await expect(await page.request.fetch(sent, { headers })).toBeOK();
    await act();
    await expect(failure).toBeVisible();
  });
}
