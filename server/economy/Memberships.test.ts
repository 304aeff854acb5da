/*
 * Buys memberships through real orders on a settable clock and checks which run, and until when.
 */
import { expect, it } from "vitest";
import { Backend } from "../Backend";
import { openStore } from "../store";
import { membershipOffer } from "./moneyPrices";

const until = (tier: string, day: string) => [tier, new Date(day)];

it("lets the time of a lower tier rest while a higher one runs, whichever was bought first", () => {
  let now = Date.parse("2025-05-31T15:00+08:00");
  const { memberships, orders } = new Backend(openStore(), () => now);
  const buy = (tier: string, period: string) =>
    orders.pay(orders.place("a", membershipOffer(tier, period), "alipay").id);
  // Expiry times are midnights in China. Adding 8 hours turns them into UTC midnights, which
  // `until` creates from a plain date.
  const running = () =>
    memberships.of("a").map(({ tier, expiresAt }) => [tier, new Date(expiresAt + 8 * 3600_000)]);

  buy("pro", "quarter");
  expect(running()).toEqual([until("pro", "2025-08-31")]);
  // A month from 31 May would end on 31 June, which rolls over to 1 July.
  buy("enterprise", "month");
  // "pro" now ends 31 days later, as it rests during the month of "enterprise".
  expect(running()).toEqual([until("enterprise", "2025-07-01"), until("pro", "2025-10-01")]);
  // "pro" moves from 1 October to 1 November, then rests for the 31 days of July.
  buy("pro", "month");
  buy("enterprise", "month");
  expect(running()).toEqual([until("enterprise", "2025-08-01"), until("pro", "2025-12-02")]);

  // The last day counts in full, so the membership ends only at the following midnight.
  now = Date.parse("2025-08-01T23:59+08:00");
  expect(running()).toHaveLength(2);
  now = Date.parse("2025-08-02T00:00+08:00");
  expect(running()).toEqual([until("pro", "2025-12-02")]);
  now = Date.parse("2026-01-01");
  expect(running()).toEqual([]);
  expect(memberships.formerOf("a")?.tier).toBe("pro");
  // Starts from the payment, as the earlier "enterprise" time is long over.
  buy("enterprise", "month");
  expect(running()).toEqual([until("enterprise", "2026-02-01")]);
});
