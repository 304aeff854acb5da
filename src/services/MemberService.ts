/*
 * Keeps the last loaded membership together with the id of its owner, and derives from it what
 * pages show. Once another person signs in, the ids no longer match and the getters fall back to
 * the free tier until `refresh` has loaded anew.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { getMembership, type Membership } from "../api/orders";
import { session } from "../api/Session";

const DAY_MS = 24 * 60 * 60_000;
const NONE: Membership = { tier: "free" };

/** The signed-in person's membership, for what pages show. What a member may do, the server decides. */
class MemberService {
  private latest: { ownerId: string; membership: Membership } | undefined = undefined;

  constructor() {
    makeAutoObservable<this, "latest">(this, { latest: observableRef });
  }

  /** To be called when a page shows it, and after a payment. */
  async refresh(): Promise<void> {
    // Read before the call, so that an answer arriving after a change of account is still stored
    // under the person it was requested for.
    const ownerId = session.currentUser?.id;
    if (ownerId) this.remember(ownerId, await getMembership());
  }

  get tier(): Membership["tier"] {
    return this.membership.tier;
  }

  get isValid(): boolean {
    return this.tier !== "free" && this.msLeft > 0;
  }

  get daysLeft(): number {
    // Counts full days: 36 hours left give 1, and the last 24 hours give 0 while `isValid` is
    // still true.
    return Math.max(Math.floor(this.msLeft / DAY_MS), 0);
  }

  get formattedExpiryDate(): string {
    const { expiresAt } = this.membership;
    if (!expiresAt) return "未开通";
    return `${expiresAt.getFullYear()}年${expiresAt.getMonth() + 1}月${expiresAt.getDate()}日`;
  }

  private get membership(): Membership {
    const { latest } = this;
    return latest?.ownerId === session.currentUser?.id ? (latest?.membership ?? NONE) : NONE;
  }

  private get msLeft(): number {
    // Without an expiry date the time counts as 1970, so the result is negative.
    return (this.membership.expiresAt?.getTime() ?? 0) - Date.now();
  }

  private remember(ownerId: string, membership: Membership): void {
    this.latest = { ownerId, membership };
  }
}

export const memberService = new MemberService();
