/*
 * Follows one order from a late payment report to its delivery by new backends on the same store.
 */
import { expect, it } from "vitest";
import { Backend } from "../Backend";
import { openStore } from "../store";
import { packageOffer } from "./moneyPrices";

it("delivers a paid order once, when the payment is reported, also after a restart", () => {
  let now = Date.parse("2025-12-01");
  const store = openStore();
  const start = () => new Backend(store, () => now);
  const { orders, wallet } = start();
  const { id } = orders.place("a", packageOffer(1), "alipay");

  orders.pay(id, 5000);
  // Has no effect, since only pending orders can be cancelled.
  orders.cancel(id);
  expect(wallet.balance("a", "points")).toBe(0);

  now += 5000;
  start().orders.settle();
  // Finds no confirmed order any more, so nothing is paid twice.
  start().orders.settle();
  expect(wallet.balance("a", "points")).toBe(100);
  expect(orders.withId(id).state).toBe("paid");
});
