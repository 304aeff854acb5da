import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { useTestServer } from "../../api/testServer";
import { Scope } from "../../kernel/Scope";
import { type CartItem, cart } from "../../saved/CartController";
import { usableFaces } from "../../saved/keptFaces";
import { orderTracker } from "../../services/payment/orderTracker";
import { Checkout, stateOf } from "./Checkout";

const server = useTestServer({ samples: "all" });

const line = (type: CartItem["type"], id: string, price: number): CartItem => ({
  id,
  type,
  price,
  name: id,
  data: {},
});
const FREE = line("face", "face-3", 0);
const TEA = line("script", "market-script-1", 12);
const FRAME = line("script", "market-script-3", 19.9);
const GONE = line("script", "gone", 5);

let scope: Scope;
/** The pages on which to pay, as the browser opened them. */
let bills: string[];

beforeEach(async () => {
  await server.signIn(0);
  scope = new Scope();
  bills = [];
  const open = (url: string) => bills.push(url) && { opener: undefined };
  vi.stubGlobal("window", { open });
});
afterEach(() => {
  scope.end();
  vi.unstubAllGlobals();
});

async function checkOut(...lines: CartItem[]): Promise<Checkout> {
  await cart.clearCart();
  for (const each of lines) await cart.addToCart(each);
  const checkout = new Checkout(cart.cartItems, "alipay", scope);
  await checkout.buy();
  return checkout;
}

const order = (checkout: Checkout) => checkout.purchase.order("alipay", "");
const answerBill = (answer: "confirm" | "cancel") =>
  fetch(`${bills.at(-1)}/${answer}`, { method: "POST" });
const states = ({ outcomes }: Checkout) => outcomes.map(stateOf);
const idsInCart = () => cart.cartItems.map(({ id }) => id);

it("has only what is known to be ordered paid, and keeps the rest", async () => {
  const path = `/api/v1/scripts/${FRAME.id}/purchase`;
  await server.fail({ path, lose_answer: true, times: 2 });
  const checkout = await checkOut(FREE, FRAME, GONE, TEA);
  expect(states(checkout)).toEqual(["completed", "unclear", "refused", "pending"]);
  expect(idsInCart()).toEqual([FRAME.id, GONE.id, TEA.id]);

  const bill = await order(checkout);
  expect(bill.amount).toBe(12);
  bill.open();
  expect(await (await fetch(bills[0]!)).text()).toContain("确认支付 ¥12.00");
  await answerBill("cancel");
  await checkout.learnEnds();
  expect(states(checkout).at(-1)).toBe("cancelled");
});

it("has a cancelled checkout paid after all, and what is paid later leaves the cart by itself", async () => {
  const face = line("face", "face-1", 9.9);
  const checkout = await checkOut(face, TEA);
  (await order(checkout)).open();
  await answerBill("cancel");
  // The payment follows only one of the orders that were cancelled together.
  await orderTracker.check((await order(checkout)).orderId);
  expect(states(checkout)).toEqual(["cancelled", "pending"]);

  (await order(checkout)).open();
  scope.end();
  await usableFaces.load();
  await answerBill("confirm");
  await orderTracker.checkAll();
  expect(states(checkout)).toEqual(["paid", "paid"]);
  expect(idsInCart()).toEqual([]);
  expect((await usableFaces.load()).map(({ id }) => id)).toContain(face.id);
});
