import type { Membership, PaidTier } from "../api/orders";
import { now } from "../kernel/clock";
import type { RecordReader } from "../kernel/RecordReader";
import { OwnedList } from "../saved/OwnedList";

export interface MemberTerm {
  readonly tier: PaidTier;
  readonly months: number;
}

interface PaidTerm extends MemberTerm {
  readonly orderId: string;
  /** When this device learned of the payment, in milliseconds since 1970. */
  readonly paidAt: number;
}

const DAY_MS = 24 * 60 * 60_000;

const paidTerms = new OwnedList<PaidTerm>("paid_memberships", readPaidTerm);

/** Each order counts once, even if several tabs add it. */
export function activateMembership(orderId: string, term: MemberTerm): Promise<void> {
  return paidTerms.change((terms) =>
    terms.some((each) => each.orderId === orderId)
      ? terms
      : [...terms, { ...term, orderId, paidAt: now() }],
  );
}

/**
 * Works out the membership from the payments on this device, for servers that don't tell it. The lower
 * membership's time stands still while the higher one runs.
 */
export function membershipPaidHere(): Membership {
  const ends = { pro: 0, enterprise: 0 };
  for (const { tier, months, paidAt } of paidTerms.read()) {
    const start = Math.max(paidAt, ends.enterprise, ends[tier]);
    const end = midnight(start, months);
    // Counts the remaining time in whole days, since days are longer or shorter when clocks change.
    if (tier === "enterprise" && ends.pro > start)
      ends.pro = midnight(end, 0, Math.round((ends.pro - midnight(start, 0)) / DAY_MS));
    ends[tier] = end;
  }
  const until = (tier: PaidTier) => ({ tier, lastDay: new Date(ends[tier]) });
  if (ends.pro <= ends.enterprise) return ends.enterprise ? until("enterprise") : { tier: "free" };
  return endOfDay(ends.enterprise) > now()
    ? { ...until("enterprise"), next: until("pro") }
    : until("pro");
}

export function readTerm(record: RecordReader): MemberTerm | undefined {
  const tier = record.text("tier");
  if (tier !== "pro" && tier !== "enterprise") return undefined;
  return { tier, months: record.integer("months") };
}

function readPaidTerm(record: RecordReader): PaidTerm {
  const term = readTerm(record);
  if (!term) throw new Error("No membership");
  return { ...term, orderId: record.text("orderId"), paidAt: record.integer("paidAt") };
}

/** A membership lasts until the end of its last day. */
export const endOfDay = (at: number): number => midnight(at, 0, 1);

/** A month after 31 January comes 3 March, or 2 March in a leap year. */
function midnight(at: number, monthsLater: number, daysLater = 0): number {
  const date = new Date(at);
  return new Date(
    date.getFullYear(),
    date.getMonth() + monthsLater,
    date.getDate() + daysLater,
  ).getTime();
}
