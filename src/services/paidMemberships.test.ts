/*
 * Tests memberships that are worked out from the payments on this device. The first test takes an
 * order from placing to confirmation and then changes the person; the second adds terms directly
 * and moves the clock to check how they follow on each other.
 */
import { afterEach, expect, it, vi } from "vitest";
import { getH5PayUrl } from "../api/orders";
import { useTestServer } from "../api/testServer";
import { ownMembership } from "./ownMembership";
import { activateMembership } from "./paidMemberships";
import { orderTracker } from "./payment/orderTracker";

/**
 * Without these calls the server tells no membership, so `ownMembership` turns to the paid terms.
 */
const server = useTestServer({ samples: "people", hasOwnCalls: false });
afterEach(() => void vi.useRealTimers());

it("makes the buyer a member once the order is confirmed, and nobody else", async () => {
  await server.signIn(0);
  await ownMembership.refresh();
  const { orderId = "", url } = await getH5PayUrl("pro", "month", "wechat", "first");
  await orderTracker.follow(orderId, { term: { tier: "pro", months: 1 } });
  await orderTracker.check(orderId);
  // The order is followed but not yet paid, so checking it must not activate anything.
  expect(ownMembership).toMatchObject({ isKnown: true, tier: "free" });

  await fetch(`${url}/confirm`, { method: "POST" });
  await orderTracker.check(orderId);
  expect(ownMembership).toMatchObject({ isValid: true, tier: "pro" });

  await server.signIn(1);
  await ownMembership.refresh();
  expect(ownMembership).toMatchObject({ isKnown: true, tier: "free" });
});

it("counts each order once, and adds its time to what is left", async () => {
  await server.signIn(2);
  await ownMembership.refresh();
  // Fakes only the date, so that real timers go on running for storage and requests.
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2025, 0, 31, 12) });
  for (const orderId of ["a", "a", "b"])
    await activateMembership(orderId, { tier: "pro", months: 1 });
  // "a" runs from 31 January to "31 February", which is 3 March; its repetition is ignored, and
  // "b" adds a month from there.
  expect(ownMembership.formattedExpiryDate).toBe("2025年4月3日");

  vi.setSystemTime(new Date(2025, 2, 24, 12));
  await activateMembership("c", { tier: "enterprise", months: 3 });
  expect(ownMembership).toMatchObject({ tier: "enterprise", formattedExpiryDate: "2025年6月24日" });
  // On 24 March the pro term had 10 days left until 3 April. They wait for the enterprise term and
  // are added to 24 June.
  expect(ownMembership.next).toEqual({ tier: "pro", formattedExpiryDate: "2025年7月4日" });

  vi.setSystemTime(new Date(2025, 6, 4, 23));
  // One hour is left of the last day, which rounds down to 0 days but is still valid; at midnight
  // nothing is left.
  expect(ownMembership).toMatchObject({ tier: "pro", isValid: true, daysLeft: 0 });
  vi.setSystemTime(new Date(2025, 6, 5));
  expect(ownMembership).toMatchObject({ tier: "pro", isValid: false });
});
