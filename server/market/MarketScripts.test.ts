/*
 * Runs offers, orders and payments through a whole backend to check which text and price each
 * buyer ends up with. The tests offer again with the same `projectId`, which replaces the earlier
 * offer instead of adding another.
 */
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
  // Nobody orders this version, so the two earlier orders must still lead to the first text after
  // the next offer.
  offer("空");
  offer("x");
  // The price has not changed, so the open order stays valid and asking again returns it.
  expect(order(payer)).toBe(atCashier);
  expect(marketScripts.view(id, payer).title).toBe("信");
  orders.pay(atCashier);
  orders.pay(order(late));
  marketScripts.withdraw(id, author);

  // The first two ordered before the replacement and get the first text, the last one ordered the
  // current text. All three can still download after the withdrawal.
  const texts = [owner, payer, late].map((buyer) => marketScripts.download(id, buyer));
  expect(texts.map(({ title }) => title)).toEqual(["信", "信", "x"]);
  expect(texts.map(({ content }) => content.title)).toEqual(["信", "信", "x"]);
});

it("lists each script as the visitor would get it, without its contents", () => {
  const { marketScripts, orders, shop, person } = open();
  const [author, owner] = [person("13900000001"), person("13900000002")];
  const offer = (title: string, episodes: object[]) =>
    marketScripts.offer(author, { ...DETAILS, title, projectId: "letter", content: { episodes } });
  // The owner orders while the script has two episodes, so the count of 2 below must come from the
  // kept text.
  orders.pay(shop.buy(owner, offer("信", [{}, {}]), "信", TERMS).id);
  offer("空", []);
  // There is one script, seen first by its buyer and then by a guest.
  const shown = [owner, undefined].flatMap((visitor) =>
    marketScripts.shownTo(visitor, "爱情", "price", 1),
  );
  expect(shown).toMatchObject([
    { title: "信", episodeCount: 2, characterCount: 0 },
    { title: "空", episodeCount: 0 },
  ]);
  expect(JSON.stringify(shown)).not.toContain("content");
});

it("cancels an unpaid order when the price changes", () => {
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
  // The new price has already closed this order, so paying it must not revive it.
  orders.pay(cheap);
  expect(orders.withId(cheap).state).toBe("cancelled");
});
