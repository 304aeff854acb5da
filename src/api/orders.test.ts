/*
 * Plays through purchases against the test server, including the payment page that a buyer would
 * see in the browser. A test orders something, presses a button on that page, then checks the
 * order's status and what the buyer has gained. The last test swaps in made-up replies to see how
 * strictly they are read.
 */
import { beforeEach, expect, it, vi } from "vitest";
import {
  getActivePackages,
  getH5PayUrl,
  getMembership,
  getNimboH5PayUrl,
  getNimboWxAppPayParams,
  getOrderStatus,
} from "./orders";
import { useTestServer } from "./testServer";
import { getAvailableQuotaPoints } from "./getAvailableQuotaPoints";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn(0));

/**
 * Presses a button as a browser would: loads the page, finds the `formaction` of the button whose
 * text starts with the label, and posts an empty form there. The action may be relative, so it is
 * resolved against the page's address.
 */
async function press(label: string, url: string): Promise<string> {
  const page = await (await fetch(url)).text();
  const action = new RegExp(`formaction="([^"]+)">${label}`).exec(page)?.[1];
  const reply = await fetch(new URL(action!, url), { method: "POST", body: new URLSearchParams() });
  return reply.text();
}

it("gives the points once, when the order is paid on its page", async () => {
  const before = await getAvailableQuotaPoints();
  const { points, price } = (await getActivePackages()).find(({ ruleId }) => ruleId === 1)!;
  const { orderId, url, amount } = await getNimboH5PayUrl(1, "order");
  expect(amount).toBe(price);
  // The same `once` key must give the same order again, not a second one.
  expect(await getNimboH5PayUrl(1, "order")).toMatchObject({ orderId });
  expect(await getOrderStatus(orderId)).toBe("pending");
  expect(await getAvailableQuotaPoints()).toBe(before);

  expect(await press("确认支付", url)).toContain("支付成功");
  // A repeated confirmation and a late cancellation must change nothing: the order stays paid, and
  // the points rise by `points`, not by twice as much.
  await fetch(`${url}/confirm`, { method: "POST" });
  await fetch(`${url}/cancel`, { method: "POST" });
  expect(await getOrderStatus(orderId)).toBe("paid");
  expect(await getAvailableQuotaPoints()).toBe(before + points);

  // To anybody but the buyer, the order doesn't exist.
  await server.signIn(1);
  await expect(getOrderStatus(orderId)).rejects.toThrow("订单不存在");
});

it("never takes money for an order that was cancelled", async () => {
  const { orderId, url } = await getNimboH5PayUrl(1, "cancelled");
  expect(await press("取消支付", url)).toContain("订单已取消");
  // Posts to the confirm address directly, without relying on a button for it still being on the
  // page.
  await fetch(`${url}/confirm`, { method: "POST" });
  expect(await getOrderStatus(orderId)).toBe("cancelled");
});

it("sells the newcomers' package once, even when it was ordered twice", async () => {
  // Two different keys make two open orders, both placed before either is paid. Paying the first
  // has to cancel the second.
  const [one, other] = [await getNimboH5PayUrl(0, "one"), await getNimboH5PayUrl(0, "other")];
  await press("确认支付", one.url);
  expect(await getOrderStatus(other.orderId)).toBe("cancelled");
  expect((await getActivePackages()).some(({ isFirst }) => isFirst)).toBe(false);
  await expect(getNimboH5PayUrl(0, "third")).rejects.toThrow("首次充值仅限一次");
});

it("starts the membership that was chosen, with its payment", async () => {
  const { url, amount } = await getH5PayUrl("enterprise", "quarter", "paypal", "vip");
  expect(amount).toBe(1398);
  // Ordering alone changes nothing; the membership begins when the page confirms the payment.
  expect(await getMembership()).toEqual({ tier: "free" });
  await press("确认支付", url);
  const { tier, lastDay } = await getMembership();
  expect(tier).toBe("enterprise");
  // Three months in a row have at least 89 days, so 85 holds on whatever date the test runs.
  expect(lastDay!.getTime()).toBeGreaterThan(Date.now() + 85 * 24 * 60 * 60_000);
});

it("orders points for the payment app, and refuses a reply without an order id", async () => {
  const parameters = await getNimboWxAppPayParams(1, "app");
  expect(await getOrderStatus(parameters.orderId)).toBe("pending");

  // The ids and the timestamp are numbers here, and `order_id` stands beside `data` rather than in
  // it. Both must be accepted.
  const data = {
    partner_id: 1,
    prepay_id: 2,
    package: "p",
    nonce_str: "n",
    timestamp: 3,
    sign: "s",
  };
  const fetched = vi.spyOn(globalThis, "fetch");
  fetched.mockResolvedValueOnce(Response.json({ order_id: "a", data }, { status: 201 }));
  expect(await getNimboWxAppPayParams(1, "app")).toMatchObject({ orderId: "a", timestamp: 3 });
  // The same fields without an order id: the payment couldn't be followed, so the call has to
  // fail.
  fetched.mockResolvedValueOnce(Response.json({ data }));
  await expect(getNimboWxAppPayParams(1, "app")).rejects.toThrow("下单失败");
});
