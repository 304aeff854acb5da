/*
 * Checks buying through orders: asking again, paying twice, payments noticed late, free wares and
 * several orders in one checkout. The helper gives one seller and one buyer, and the seller's
 * points show what has really been delivered.
 */
import { expect, it } from "vitest";
import { Backend } from "../Backend";
import { openStore } from "../store";
import type { Ware } from "./Market";

function marketplace() {
  const { accounts, market, orders, shop, wallet } = new Backend(openStore(), Date.now);
  const seller = accounts.add(accounts.draft("13900000001"));
  const buyer = accounts.add(accounts.draft("13900000002"));
  const ware = (id: string, price: number): Ware => ({
    id,
    ownerId: seller.id,
    isPublic: true,
    price,
  });
  const buy = (wanted: Ware, checkoutId?: string) =>
    shop.buy(buyer, wanted, "信", { method: "alipay", checkoutId });
  const earned = () => wallet.balance(seller.id, "points");
  return { market, orders, shop, seller, buyer, ware, buy, earned };
}

it("sells a ware once, however often it is asked for and paid", () => {
  const { market, orders, shop, seller, buyer, ware, buy, earned } = marketplace();
  const letter = ware("letter", 9.9);
  expect(() => shop.buy(seller, letter, "信", { method: "alipay", checkoutId: "" })).toThrow(
    "不能购买自己的作品",
  );

  const { id } = buy(letter);
  // Asking again at the same price returns the open order instead of placing a second one.
  expect(buy(letter).id).toBe(id);
  expect(market.mayUse(letter, buyer)).toBe(false);
  orders.pay(id);
  orders.pay(id);
  expect(market.mayUse(letter, buyer)).toBe(true);
  expect(earned()).toBe(99);
  expect(() => buy(letter)).toThrow("已拥有");

  const late = ware("late", 1);
  // After this payment the ware is not handed over yet. The next attempt to buy inquires about the
  // open order, delivers the ware and refuses a second sale.
  orders.pay(buy(late).id, 60_000);
  expect(market.hasBought(buyer, late)).toBe(false);
  expect(() => buy(late)).toThrow("已拥有");
  expect(market.hasBought(buyer, late)).toBe(true);

  expect(buy(ware("gift", 0))).toMatchObject({ yuan: 0 });
  // 99 points for the first ware and 10 for the late one; the gift adds none.
  expect(earned()).toBe(109);
});

it("has all orders of one checkout paid together, at the latest prices", () => {
  const { market, orders, buyer, ware, buy, earned } = marketplace();
  const wares = [ware("a", 1), ware("b", 2), ware("c", 4)];
  const [first] = wares.map((each) => buy(each, "together"));
  // The changed price replaces the open order for 4 yuan, so the checkout still holds three
  // orders.
  const dearer = buy(ware("c", 8), "together");

  const due = orders.togetherWith(orders.withId(first!.id));
  expect(due.map(({ yuan }) => yuan)).toEqual([1, 2, 8]);
  orders.pay(dearer.id);
  expect(wares.every((each) => market.hasBought(buyer, each))).toBe(true);
  // Paying one order settles all three: 10, 20 and 80 points.
  expect(earned()).toBe(110);
});
