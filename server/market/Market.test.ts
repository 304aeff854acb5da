/*
 * Follows a priced and a free ware from the first request to ownership, and compares the point
 * balances and the wallet history on the way.
 */
import { expect, it } from "vitest";
import { Backend } from "../Backend";
import type { Ware } from "./Market";
import { openStore } from "../store";

function marketplace(price: number) {
  const backend = new Backend(openStore(), Date.now);
  const { accounts, market, wallet } = backend;
  const seller = accounts.add(accounts.draft("13900000001"));
  const buyer = accounts.add(accounts.draft("13900000002"));
  // A plain object is enough, because purchases refer to a ware by its id and not by a stored
  // record.
  const ware: Ware = { id: "ware", ownerId: seller.id, isPublic: true, price };
  return {
    market,
    seller,
    buyer,
    ware,
    wallet,
    points: () => [seller, buyer].map(({ id }) => wallet.balance(id, "points")),
  };
}

it("moves the points from buyer to seller, once", () => {
  const { market, seller, buyer, ware, wallet, points } = marketplace(9.99);
  expect(() => market.buy(buyer, ware, "信")).toThrow("积分不足");
  expect(market.mayUse(ware, buyer)).toBe(false);

  wallet.recharge(buyer.id, 250, "充值");
  market.buy(buyer, ware, "信");
  expect(() => market.buy(buyer, ware, "信")).toThrow("已拥有");
  expect(() => market.buy(seller, ware, "信")).toThrow("不能购买自己的作品");
  // The seller comes first: 100 of the 250 recharged points have moved, and the two refused
  // purchases have changed nothing.
  expect(points()).toEqual([100, 150]);
  expect(market.mayUse(ware, buyer)).toBe(true);
});

it("gives free things away without a trace in the wallets", () => {
  const { market, buyer, ware, wallet } = marketplace(0);
  market.buy(buyer, ware, "信");
  expect(market.mayUse(ware, buyer)).toBe(true);
  expect(wallet.history(buyer.id, "points")).toEqual([]);
});
