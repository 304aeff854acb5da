/*
 * Runs `Checkout` together with the real cart, order tracker and a test server, from ordering to
 * the answer on the payment page. `offer` puts an item on sale, `checkOut` fills the cart and
 * orders, `order` fetches the bill, and `answerBill` confirms or cancels on the page opened last.
 * The order of these calls matters: a bill has to be opened before it can be answered. The tests
 * then compare the state of each line and what is left in the cart.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createScript } from "../../api/scriptMarket";
import { decided } from "../../api/testDecision";
import { makeFace } from "../../api/testFace";
import { useTestServer } from "../../api/testServer";
import { Scope } from "../../kernel/Scope";
import { type CartItem, cart } from "../../saved/CartController";
import { usableFaces } from "../../saved/faceLists";
import { orderTracker } from "../../services/payment/orderTracker";
import { Checkout } from "./Checkout";

const server = useTestServer({ samples: "people" });

/**
 * Creates the item as person 0 and then signs in as person 1, so that the buyer is not the seller.
 * Person 1 stays signed in for the rest of the test.
 */
async function offer(type: CartItem["type"], price: number): Promise<CartItem> {
  await server.signIn(0);
  const name = "旧书店";
  const common = { description: "满是旧信", tags: [], isPublic: true, price };
  const { id } =
    type === "face"
      ? await makeFace({ ...common, name })
      : await createScript({ ...common, title: name, genre: "爱情", scriptData: {} }, decided());
  await server.signIn(1);
  return { id, type, name, price, data: {} };
}

let scope: Scope;
/** The addresses of the payment pages that were opened. */
let bills: string[];

beforeEach(() => {
  scope = new Scope();
  bills = [];
  // `push` returns the new length, which is at least 1, so `open` returns the object that stands
  // for the new window.
  const open = (url: string) => bills.push(url) && { opener: undefined };
  vi.stubGlobal("window", { open });
});
afterEach(() => {
  scope.end();
  vi.unstubAllGlobals();
});

/**
 * Empties the cart first, so a second call within one test starts with just its own items.
 */
async function checkOut(...lines: CartItem[]): Promise<Checkout> {
  await cart.clearCart(decided());
  for (const each of lines) await cart.addToCart(each);
  const checkout = new Checkout(cart.cartItems, "alipay", scope);
  await checkout.buy();
  return checkout;
}

/**
 * `Checkout` ignores both arguments and bills for the orders that are still due.
 */
const order = (checkout: Checkout) => checkout.purchase.order("alipay", "");
const answerBill = (answer: "confirm" | "cancel") =>
  fetch(`${bills.at(-1)}/${answer}`, { method: "POST" });
const states = (checkout: Checkout) => checkout.outcomes.map((each) => checkout.stateOf(each));
const idsInCart = () => cart.cartItems.map(({ id }) => id);

it("takes payment only for confirmed orders, and keeps the other items in the cart", async () => {
  const free = await offer("face", 0);
  const [lost, dear] = [await offer("script", 19.9), await offer("script", 12)];
  // No script has this id, so the server refuses the order.
  const gone = { ...dear, id: "gone" };
  const path = `/api/v1/scripts/${lost.id}/purchase`;
  // The purchase request loses its answer twice, so the buyer can't know whether the order exists,
  // and the line ends as "unclear".
  await server.fail({ path, lose_answer: true, times: 2 });
  const checkout = await checkOut(free, lost, gone, dear);
  expect(states(checkout)).toEqual(["completed", "unclear", "refused", "pending"]);
  // Only the free item has left the cart. An order that is refused, unclear or unpaid keeps its
  // item there.
  expect(idsInCart()).toEqual([lost.id, gone.id, dear.id]);

  const bill = await order(checkout);
  // Just `dear` is billed. The 19.9 of the unclear order is left out.
  expect(bill?.amount).toBe(12);
  bill?.open();
  expect(await (await fetch(bills[0]!)).text()).toContain("确认支付 ¥12.00");
  await answerBill("cancel");
  // `checkOrders` asks a second time after a failed request, so it still learns of the
  // cancellation.
  await server.fail({ path: "/api/v1/order/status", status: 503 });
  await checkout.checkOrders();
  expect(states(checkout).at(-1)).toBe("cancelled");
});

it("can pay a cancelled checkout after all, and removes paid items from the cart later", async () => {
  const face = await offer("face", 9.9);
  const checkout = await checkOut(face, await offer("script", 12));
  (await order(checkout))!.open();
  await answerBill("cancel");
  // Asks about the first order only, so the tracker still takes the second for pending.
  await orderTracker.check(checkout.due[0]!.orderId);
  expect(states(checkout)).toEqual(["cancelled", "pending"]);

  // Since one order is cancelled, the bill first orders both items again, so that a single payment
  // covers them.
  (await order(checkout))!.open();
  // From here on the checkout no longer watches its orders, as if its page had closed. The payment
  // has to be noticed by `checkAll` alone.
  scope.end();
  // Loads the list before the payment, so the last check fails if an outdated list is kept.
  await usableFaces.load();
  await answerBill("confirm");
  await orderTracker.checkAll();
  expect(states(checkout)).toEqual(["paid", "paid"]);
  expect(idsInCart()).toEqual([]);
  expect((await usableFaces.load()).map(({ id }) => id)).toContain(face.id);
});

it.each(["confirm", "cancel"] as const)(
  "asks for no payment if another device has bought the item (%s)",
  async (answer) => {
    const ware = await offer("script", 12);
    const checkout = await checkOut(ware);
    (await order(checkout))!.open();
    await answerBill(answer);
    // Orders the item again, as another device might, since its first order was cancelled.
    if (answer === "cancel") {
      // This second checkout gets its own order and pays it, while the first one still holds the
      // cancelled order.
      (await order(await checkOut(ware)))!.open();
      await answerBill("confirm");
    }
    expect(await order(checkout)).toBeUndefined();
    // After "cancel", the first checkout orders again and is told that the item is owned. After
    // "confirm", its own order turns out to be paid, which does not count as owned.
    expect(checkout.wasOwned).toBe(answer === "cancel");
    expect(idsInCart()).toEqual([]);
  },
);

it("shows a payment as unclear until the server answers", async () => {
  const checkout = await checkOut(await offer("script", 12));
  (await order(checkout))!.open();
  await answerBill("confirm");
  // Two failures use up both tries of one `checkOrders`, so the first call ends without an answer
  // and the second call succeeds.
  await server.fail({ path: "/api/v1/order/status", status: 503, times: 2 });
  await checkout.checkOrders();
  expect(states(checkout)).toEqual(["unclear"]);
  await checkout.checkOrders();
  expect(states(checkout)).toEqual(["paid"]);
});

it("shows the new sum if an older payment page would charge more by now", async () => {
  const lines = [await offer("face", 9.9), await offer("script", 12)];
  const former = await checkOut(lines[0]!);
  (await order(former))!.open();
  const checkout = await checkOut(...lines);
  // The old page was opened for 9.90 alone. By now 9.90 + 12 = 21.90 is due, so the page shows the
  // new sum, and both orders stay pending.
  const answer = await fetch(`${bills[0]}/confirm?yuan=9.90`, { method: "POST" });
  expect(await answer.text()).toContain("确认支付 ¥21.90");
  await checkout.checkOrders();
  expect(states(checkout)).toEqual(["pending", "pending"]);
});

it("tells the price that was shown from the seller's new price", async () => {
  const ware = await offer("script", 12);
  const checkout = await checkOut({ ...ware, price: 9.9 });
  const { price } = checkout.purchase;
  // `price` comes from the item as the cart showed it, the bill's amount from the order on the
  // server.
  expect([price, (await order(checkout))?.amount]).toEqual([9.9, 12]);
});

it.each([
  ["a script without a status", "script", 12, {}, "unclear"],
  ["a script with an unknown status", "script", 12, { status: "refunded" }, "unclear"],
  ["a cancelled order", "script", 12, { status: "Cancelled" }, "cancelled"],
  ["a script that is the buyer's by then", "script", 0, {}, "completed"],
  ["a face that is the buyer's by then", "face", 0, {}, "completed"],
] as const)("understands a server that answers with %s", async (_, type, price, data, state) => {
  // The cart shows 12 in each case, even where the real price is 0 and the item becomes the
  // buyer's at once.
  const ware = { ...(await offer(type, price)), price: 12 };
  const send = globalThis.fetch;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (...call) => {
    const answer = await send(...call);
    // The request still reaches the server, so its effect is real. Only the answer to a purchase
    // is replaced.
    return String(call[0]).endsWith("/purchase") ? Response.json({ success: true, data }) : answer;
  });
  const checkout = await checkOut(ware);
  vi.restoreAllMocks();
  expect(states(checkout)).toEqual([state]);
  expect(idsInCart()).toEqual(state === "completed" ? [] : [ware.id]);
});
