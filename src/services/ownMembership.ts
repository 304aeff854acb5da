import { makeAutoObservable } from "mobx";
import { getMembership, type Membership } from "../api/orders";
import { session } from "../api/Session";
import { Loaded } from "../kernel/Loaded";

const DAY_MS = 24 * 60 * 60_000;
const NONE: Membership = { tier: "free" };

/** The signed-in person's membership, for what pages show. What a member may do, the server decides. */
class OwnMembership {
  readonly #membership = new Loaded(getMembership);

  constructor() {
    makeAutoObservable(this);
    session.onPersonChange(() => this.#membership.set(undefined));
  }

  /** To be called when a page shows it, and after a payment. Never rejects. */
  async refresh(): Promise<void> {
    if (session.isAuthenticated) await this.#membership.refresh();
  }

  /** Until then nobody is told that they have none. */
  get isKnown(): boolean {
    return !session.isAuthenticated || this.#membership.value !== undefined;
  }

  get error(): unknown {
    return this.#membership.error;
  }

  get tier(): Membership["tier"] {
    return this.membership.tier;
  }

  get isValid(): boolean {
    return this.tier !== "free" && this.msLeft > 0;
  }

  get daysLeft(): number {
    return Math.max(Math.floor(this.msLeft / DAY_MS), 0);
  }

  get formattedExpiryDate(): string {
    return formatDate(this.membership.expiresAt);
  }

  /** The lower tier whose time waits for the end of this one, and until when it then runs. */
  get next() {
    const { tier, expiresAt } = this.membership.next ?? NONE;
    return tier === "free" ? undefined : { tier, formattedExpiryDate: formatDate(expiresAt) };
  }

  private get membership(): Membership {
    return this.#membership.value ?? NONE;
  }

  private get msLeft(): number {
    return (this.membership.expiresAt?.getTime() ?? 0) - Date.now();
  }
}

function formatDate(date: Date | undefined): string {
  if (!date) return "未开通";
  return `${date.getFullYear()}年${date.getMonth() + 1}月${date.getDate()}日`;
}

export const ownMembership = new OwnMembership();
