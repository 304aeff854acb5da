/*
 * Buys scripts from a test server and checks what `tieTo` says about them before and after the
 * payment. `offer` publishes a script as one person and signs in another as the buyer, `order`
 * leaves a pending order, and a POST to the payment URL confirms or cancels it. Each check covers
 * both the listed record and the detailed one.
 */
import { expect, it } from "vitest";
import { createScript, fetchScriptDetail, fetchScripts } from "../../api/scriptMarket";
import { decided } from "../../api/testDecision";
import { useTestServer } from "../../api/testServer";
import { type CartItem, createScriptCartItem } from "../../saved/CartController";
import { orderTracker } from "../payment/orderTracker";
import { buyWares } from "./buyWares";
import { tieTo } from "./tieTo";

const server = useTestServer({ samples: "people", hasOwnCalls: false });

/** Puts a script on offer, signs another person in, and returns the script as an item for their cart. */
async function offer(price: number): Promise<CartItem> {
  await server.signIn(0);
  const details = { title: "旧书店", genre: "爱情", description: "满是旧信", tags: [], price };
  const script = { ...details, scriptData: {}, isPublic: true };
  const { id } = await createScript(script, decided());
  await server.signIn(1);
  return createScriptCartItem({ id, price });
}

/** What `tieTo` tells about a script, first for its record in the list, then for the one on its own page. */
async function tiesTo({ id }: CartItem) {
  // Looks at page 1 only, so the new script has to be on it.
  const listed = (await fetchScripts(1)).items.find((script) => script.id === id)!;
  return [listed, await fetchScriptDetail(id)].map((script) => tieTo(script, "script"));
}

/**
 * Throws unless the order is pending, which also narrows the type, so the tests can read `orderId`
 * and `paymentUrl`.
 */
async function order(ware: CartItem) {
  const [outcome] = await buyWares([ware], "alipay");
  if (outcome?.status !== "pending") throw new Error("Nothing to pay");
  return outcome;
}

it.each([
  ["confirm", "bought"],
  ["cancel", "new"],
])(
  'notes on the phone, after "%s" on the payment page, that a script is %s',
  async (answer, tie) => {
    const ware = await offer(9.9);
    const { orderId, paymentUrl } = await order(ware);
    // A check before the payment must not note the script as bought.
    await orderTracker.check(orderId);
    expect(await tiesTo(ware)).toEqual(["new", "new"]);

    await fetch(`${paymentUrl}/${answer}`, { method: "POST" });
    // The phone hears of the answer through this check, not from the POST itself.
    await orderTracker.check(orderId);
    expect(await tiesTo(ware)).toEqual([tie, tie]);

    // A third person on the same phone mustn't inherit the buyer's note.
    await server.signIn(2);
    expect(await tiesTo(ware)).toEqual(["new", "new"]);
  },
);

it("learns of an unnoticed payment when the person buys again", async () => {
  const ware = await offer(9.9);
  // Pays without a check by `orderTracker`, so the phone still takes the script for new.
  await fetch(`${(await order(ware)).paymentUrl}/confirm`, { method: "POST" });
  expect(await tiesTo(ware)).toEqual(["new", "new"]);

  // The second attempt is answered with "owned" instead of a new order, and `buyWares` then notes
  // the script as bought.
  expect(await buyWares([ware], "alipay")).toMatchObject([{ status: "owned" }]);
  expect(await tiesTo(ware)).toEqual(["bought", "bought"]);
});
