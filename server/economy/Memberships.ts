import { chinaMidnight, DAY_MS } from "./chinaTime";
import type { PaidTier } from "./moneyPrices";
import type { Orders } from "./Orders";

export interface Membership {
  readonly tier: PaidTier;
  /** When the membership's last day begins. */
  readonly expiresAt: number;
}

/** How many jobs that have a price are free in a calendar month, as the member page promises. */
export const ALLOWANCES: Record<
  PaidTier | "free",
  { readonly image: number; readonly video: number }
> = {
  free: { image: 10, video: 3 },
  pro: { image: 200, video: 50 },
  enterprise: { image: Infinity, video: Infinity },
};

export class Memberships {
  constructor(
    private readonly orders: Orders,
    private readonly clock: () => number,
  ) {}

  /** The running membership comes first. */
  of(accountId: string): Membership[] {
    return this.allOf(accountId).filter(({ expiresAt }) => expiresAt + DAY_MS > this.clock());
  }

  /** The membership that ended last, if none is running. */
  formerOf(accountId: string): Membership | undefined {
    return this.allOf(accountId).toSorted((one, other) => other.expiresAt - one.expiresAt)[0];
  }

  private allOf(accountId: string): Membership[] {
    let pro = 0;
    let enterprise = 0;
    for (const { tier, months, paidAt } of this.orders.membershipsOf(accountId)) {
      const start = Math.max(enterprise, paidAt);
      if (tier === "pro") pro = chinaMidnight(Math.max(pro, start), months);
      else {
        enterprise = chinaMidnight(start, months);
        if (pro > start) pro += enterprise - chinaMidnight(start, 0);
      }
    }
    const memberships: Membership[] = [
      { tier: "enterprise", expiresAt: enterprise },
      { tier: "pro", expiresAt: pro },
    ];
    return memberships.filter(({ expiresAt }) => expiresAt > 0);
  }
}
