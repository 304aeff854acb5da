import { expect, it } from "vitest";
import { Backend } from "../Backend";
import type { Account } from "../people/Accounts";
import { openStore } from "../store";

it("joins the offers that an earlier version made of one script, and their buyers keep it", () => {
  const store = openStore();
  const { accounts, marketScripts, orders, shop } = new Backend(store, Date.now);
  const person = (phone: string) => accounts.add(accounts.draft(phone));
  const [author, owner, payer, hesitant] = [
    person("13900000001"),
    person("13900000002"),
    person("13900000003"),
    person("13900000004"),
  ];
  const content = { description: "", genre: "爱情", tags: [], content: {}, isPublic: true };
  const offers = ["旧信", "信"].map((title) =>
    marketScripts.offer(author, { ...content, title, price: 9.9 }),
  );
  const order = (buyer: Account) =>
    shop.buy(buyer, offers[0]!, "旧信", { method: "alipay", checkoutId: undefined }).id;
  orders.pay(order(owner));
  orders.pay(order(payer), 60_000);
  const unpaid = order(hesitant);
  for (const each of offers)
    store.collection("market_scripts").put({ ...each, projectId: "letter" } as typeof each);

  const { market, ...next } = new Backend(store, Date.now);
  const shown = next.marketScripts.shownTo(undefined, undefined, "createdAt", -1);
  expect(shown.map(({ title }) => title)).toEqual(["信"]);
  const owns = (buyer: Account) => market.hasBought(buyer, shown[0]!);
  expect([owner, payer, hesitant].map(owns)).toEqual([true, true, false]);
  next.orders.pay(unpaid);
  expect(next.orders.withId(unpaid).state).toBe("cancelled");
});
