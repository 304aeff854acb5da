import { chinaMidnight } from "./chinaTime";
import type { Collection, Store } from "../store";

export type PaidTier = "pro" | "enterprise";

interface Membership {
  readonly id: string;
  readonly tier: PaidTier;
  readonly expiresAt: number;
}

const HIGHEST_FIRST: readonly PaidTier[] = ["enterprise", "pro"];

/** Who is a member, and until when. Each tier runs by itself, so that a change of tier takes nothing away. */
export class Memberships {
  private readonly memberships: Collection<Membership>;

  constructor(
    store: Store,
    private readonly clock: () => number,
  ) {
    this.memberships = store.collection("memberships");
  }

  /** The highest tier that is running. */
  current(accountId: string): Membership | undefined {
    return HIGHEST_FIRST.map((tier) => this.running(accountId, tier)).find(Boolean);
  }

  extend(accountId: string, tier: PaidTier, months: number): void {
    const start = this.running(accountId, tier)?.expiresAt ?? this.clock();
    const expiresAt = chinaMidnight(start, months);
    this.memberships.put({ id: idOf(accountId, tier), tier, expiresAt });
  }

  private running(accountId: string, tier: PaidTier): Membership | undefined {
    const membership = this.memberships.get(idOf(accountId, tier));
    return membership && membership.expiresAt > this.clock() ? membership : undefined;
  }
}

const idOf = (accountId: string, tier: PaidTier) => `${accountId}:${tier}`;
