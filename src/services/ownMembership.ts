/*
 * Keeps the signed-in person's membership and derives from it what views show. `refresh` fills a
 * `Loaded` whose value is a membership, "untold" if the server doesn't know the call, or undefined
 * before an answer and after a change of person. The private `membership` getter turns these into
 * one record, and tier, validity, days and dates all come from there.
 */
import { makeAutoObservable } from "mobx";
import { isUnknownCall } from "../api/ApiError";
import { getMembership, type Membership } from "../api/orders";
import { session } from "../api/Session";
import { now } from "../kernel/clock";
import { Loaded } from "../kernel/Loaded";
import { endOfDay, membershipPaidHere } from "./paidMemberships";

const DAY_MS = 24 * 60 * 60_000;
const NONE: Membership = { tier: "free" };

/** The server decides what a member may do. */
class OwnMembership {
  readonly #membership = new Loaded(askServer);

  constructor() {
    makeAutoObservable(this);
    session.onPersonChange(() => this.#membership.set(undefined));
  }

  /** Never rejects. */
  async refresh(): Promise<void> {
    if (session.isAuthenticated) await this.#membership.refresh();
  }

  get isKnown(): boolean {
    return !session.isAuthenticated || this.#membership.value !== undefined;
  }

  /** Whether the server tells nothing about memberships. Then only those paid on this device are known. */
  get isOfDevice(): boolean {
    return this.#membership.value === "untold";
  }

  get error(): unknown {
    return this.#membership.error;
  }

  get tier(): Membership["tier"] {
    return this.membership.tier;
  }

  /**
   * A paid tier isn't enough: without a last day `msLeft` is 0, so the membership doesn't count as
   * valid.
   */
  get isValid(): boolean {
    return this.tier !== "free" && this.msLeft > 0;
  }

  /**
   * Rounds down, so the last day itself gives 0 while `isValid` is still true.
   */
  get daysLeft(): number {
    return Math.max(Math.floor(this.msLeft / DAY_MS), 0);
  }

  get formattedExpiryDate(): string {
    return formatDate(this.membership.lastDay);
  }

  get next() {
    const { tier, lastDay } = this.membership.next ?? NONE;
    return tier === "free" ? undefined : { tier, formattedExpiryDate: formatDate(lastDay) };
  }

  private get membership(): Membership {
    // Before an answer this looks like a free membership, so only `isKnown` tells the two apart.
    const told = this.#membership.value ?? NONE;
    return told === "untold" ? membershipPaidHere() : told;
  }

  private get msLeft(): number {
    const { lastDay } = this.membership;
    return lastDay ? endOfDay(lastDay.getTime()) - now() : 0;
  }
}

async function askServer(): Promise<Membership | "untold"> {
  try {
    return await getMembership();
  } catch (failure) {
    // Returned as a value, since as an error it would leave `isKnown` false and the payments on
    // this device unused.
    if (isUnknownCall(failure)) return "untold";
    throw failure;
  }
}

function formatDate(date: Date | undefined): string {
  if (!date) return "未开通";
  return `${date.getFullYear()}年${date.getMonth() + 1}月${date.getDate()}日`;
}

export const ownMembership = new OwnMembership();
