/*
 * Runs a `Payment` against the test server, from placing the order to its result. The payment page
 * is never really opened: `open` notes its address in `bills`, and `answerBill` plays the person
 * who confirms or cancels there. The tests cover closed dialogs, lost answers, time limits,
 * changed prices, replies without a usable order, and orders that are removed from the shared
 * list.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { getH5PayUrl, getNimboH5PayUrl } from "../../api/orders";
import { useTestServer } from "../../api/testServer";
import { ownBalance } from "../ownBalance";
import { openOrders, orderTracker } from "./orderTracker";
import { Payment } from "./Payment";

const server = useTestServer({ samples: "people" });
const HUNDRED_POINTS = 1;
const pay_url = "https://pay.test/1";

let payment: Payment;
let bills: string[];

beforeEach(async () => {
  await server.signIn(0);
  await ownBalance.refresh();
  bills = [];
  payment = new Payment(9.9, async (once) => {
    const { orderId, url } = await getNimboH5PayUrl(HUNDRED_POINTS, once);
    // `push` returns the new length, so this notes the address and also reports that the page
    // opened.
    const open = () => bills.push(url) > 0;
    return { orderId, open };
  });
});
afterEach(() => {
  // Ends the watch on the order and a running time limit, which would otherwise reach into the
  // next test.
  payment.scope.end();
  vi.useRealTimers();
});

async function answerBill(answer: "confirm" | "cancel"): Promise<void> {
  const url = bills.at(-1)!;
  await fetch(`${url}/${answer}`, { method: "POST" });
  // The order's id is the last part of the address. Checking at once means that the new status is
  // known when this returns.
  await orderTracker.check(url.split("/").at(-1)!);
}

/**
 * `onOpen` doesn't wait for the order, so the state has to be polled.
 */
const reaches = (state: Payment["state"]) =>
  expect.poll(() => payment.state, { timeout: 10_000 }).toBe(state);

it("brings the points although the dialog was closed before the payment", async () => {
  const before = ownBalance.points!;
  payment.onOpen();
  await reaches("waiting");
  // Ends only the dialog's part. The order itself is still followed, which is what brings the
  // points.
  payment.scope.end();
  await answerBill("confirm");
  await expect.poll(() => ownBalance.points).toBe(before + 100);
});

it("finds the order whose answer was lost, and places a new one after a cancelled one", async () => {
  await server.fail({ path: "/api/v1/order/nimbo/h5/url", lose_answer: true });
  payment.onOpen();
  // The order exists at the server, but no bill arrived. `retry` therefore keeps its request key
  // and gets the same order again.
  await reaches("failed");
  await payment.retry();
  expect(payment.state).toBe("waiting");

  await answerBill("cancel");
  expect(payment.state).toBe("cancelled");
  // This time there is a bill, so `retry` renews the key and a second order is placed. With the
  // one opened before, that makes two different addresses.
  await payment.retry();
  await answerBill("confirm");
  expect(payment.state).toBe("paid");
  expect(new Set(bills).size).toBe(2);
});

it("gives a repeated payment a time limit of its own", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  payment.onOpen();
  await reaches("waiting");
  await answerBill("cancel");
  const repeated = payment.retry();
  // Enough to use up the first payment's limit. If `retry` hadn't cancelled it, the state would
  // now be "overdue".
  vi.advanceTimersByTime(30_000);
  expect(payment.state).toBe("ordering");
  await repeated;
  expect(payment.state).toBe("waiting");
  vi.advanceTimersByTime(30_000);
  expect(payment.state).toBe("overdue");
});

it("asks the person before they pay another price than the one shown", async () => {
  const { orderId } = await getNimboH5PayUrl(HUNDRED_POINTS, "dearer");
  const open = () => bills.push(orderId) > 0;
  // 12.9 differs from the agreed 9.9, so the payment stops at "closed" and the page opens only
  // when `open` is called.
  const dearer = new Payment(9.9, async () => ({ orderId, amount: 12.9, open }));
  dearer.onOpen();
  await expect.poll(() => dearer.state).toBe("closed");
  expect(bills).toEqual([]);
  dearer.open();
  expect(dearer.state).toBe("waiting");
  // `afterEach` ends only the shared `payment`, so this one has to be ended here.
  dearer.scope.end();
});

// None of these replies yields an order id to follow, not even the last, which has one but doesn't
// say what it is for. So the payment ends in "handedOver" instead of "waiting".
it.each([
  ["a bare address", pay_url],
  ["nothing but a link", JSON.stringify({ data: { pay_url } })],
  ["an order that may be for something else", JSON.stringify({ data: { order_id: "1", pay_url } })],
])("opens the payment page for %s, and waits for no result", async (_, reply) => {
  payment = new Payment(999, async (once) => {
    vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(new Response(reply));
    const { orderId, url } = await getH5PayUrl("pro", "year", "alipay", once);
    return { orderId, open: () => bills.push(url) > 0 };
  });
  payment.onOpen();
  await reaches("handedOver");
  expect(bills).toEqual([pay_url]);
});

it("learns the result of an order that another tab has already removed", async () => {
  payment.onOpen();
  await reaches("waiting");
  // Empties the saved list while the payment still watches. No `check` follows, so the watch has
  // to learn the result by itself.
  await openOrders.replace([]);
  await fetch(`${bills.at(-1)}/confirm`, { method: "POST" });
  await reaches("paid");
});

it("goes on following an order that another view watches", async () => {
  payment.onOpen();
  await reaches("waiting");
  const id = bills.at(-1)!.split("/").at(-1)!;
  const endWatch = orderTracker.watch(id);
  // Ends one of two watches on the same order; the other must keep it followed.
  payment.scope.end();
  await openOrders.replace([]);
  await fetch(`${bills.at(-1)}/confirm`, { method: "POST" });
  await expect.poll(() => orderTracker.statusOf(id)).toBe("paid");
  endWatch();
});
