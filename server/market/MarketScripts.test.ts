import { expect, it } from "vitest";
import { Backend } from "../Backend";
import type { Account } from "../people/Accounts";
import { openStore } from "../store";

const DETAILS = { description: "", genre: "爱情", tags: [], isPublic: true, price: 9.9 };
const TERMS = { method: "alipay", checkoutId: undefined } as const;

function open(store = openStore()) {
  const backend = new Backend(store, Date.now);
  const person = (phone: string) => backend.accounts.add(backend.accounts.draft(phone));
  return { ...backend, person };
}

it("keeps a script as it was for whoever ordered it, when its author offers less, or nothing", () => {
  const { marketScripts, orders, shop, person } = open();
  const [author, owner, payer] = [
    person("13900000001"),
    person("13900000002"),
    person("13900000003"),
  ];
  const late = person("13900000004");
  const offer = (title: string) =>
    marketScripts.offer(author, { ...DETAILS, title, projectId: "letter", content: { title } });
  const { id } = offer("信");
  const order = (buyer: Account) => shop.buy(buyer, marketScripts.find(id, buyer), "信", TERMS).id;
  orders.pay(order(owner));
  const atCashier = order(payer);
  offer("空");
  offer("x");
  // Whoever goes there once more pays for the same.
  expect(order(payer)).toBe(atCashier);
  expect(marketScripts.view(id, payer).title).toBe("信");
  orders.pay(atCashier);
  orders.pay(order(late));
  marketScripts.withdraw(id, author);

  const texts = [owner, payer, late].map((buyer) => marketScripts.download(id, buyer));
  expect(texts.map(({ title }) => title)).toEqual(["信", "信", "x"]);
  expect(texts.map(({ content }) => content.title)).toEqual(["信", "信", "x"]);
});

it("lists each script as the visitor would get it, without its contents", () => {
  const { marketScripts, orders, shop, person } = open();
  const [author, owner] = [person("13900000001"), person("13900000002")];
  const offer = (title: string, episodes: object[]) =>
    marketScripts.offer(author, { ...DETAILS, title, projectId: "letter", content: { episodes } });
  orders.pay(shop.buy(owner, offer("信", [{}, {}]), "信", TERMS).id);
  offer("空", []);
  const shown = [owner, undefined].flatMap((visitor) =>
    marketScripts.shownTo(visitor, "爱情", "price", 1),
  );
  expect(shown).toMatchObject([
    { title: "信", episodeCount: 2, characterCount: 0 },
    { title: "空", episodeCount: 0 },
  ]);
  expect(JSON.stringify(shown)).not.toContain("content");
});

it("takes no money by a price that has changed", () => {
  const { marketScripts, orders, shop, person } = open();
  const [author, payer] = [person("13900000001"), person("13900000002")];
  const offer = (price: number) =>
    marketScripts.offer(author, {
      ...DETAILS,
      title: "信",
      price,
      projectId: "letter",
      content: {},
    });
  const cheap = shop.buy(payer, offer(1), "信", TERMS).id;
  offer(100);
  orders.pay(cheap);
  expect(orders.withId(cheap).state).toBe("cancelled");
});

it("joins the offers that an earlier version made of one script, and their buyers keep it", () => {
  const store = openStore();
  const { marketScripts, orders, shop, person } = open(store);
  const [author, owner, payer, hesitant] = [
    person("13900000001"),
    person("13900000002"),
    person("13900000003"),
    person("13900000004"),
  ];
  const offers = ["旧信", "信"].map((title) =>
    marketScripts.offer(author, { ...DETAILS, title, content: {} }),
  );
  const order = (buyer: Account) => shop.buy(buyer, offers[0]!, "旧信", TERMS).id;
  orders.pay(order(owner));
  orders.pay(order(payer), 60_000);
  const unpaid = order(hesitant);
  for (const each of offers)
    store.collection("market_scripts").put({ ...each, projectId: "letter" } as typeof each);

  const { market, ...next } = open(store);
  const shown = next.marketScripts.shownTo(undefined, undefined, "createdAt", -1);
  expect(shown.map(({ title }) => title)).toEqual(["信"]);
  const owns = (buyer: Account) => market.hasBought(buyer, shown[0]!);
  expect([owner, payer, hesitant].map(owns)).toEqual([true, true, false]);
  expect(next.marketScripts.download(shown[0]!.id, owner).title).toBe("旧信");
  next.orders.pay(unpaid);
  expect(next.orders.withId(unpaid).state).toBe("cancelled");
});
