/*
 * Pays a daily reward that depends on how many days in a row an account has checked in. One record
 * per account holds the last day and the position in the cycle. Nothing resets that record when
 * days are missed; each read compares it with the clock instead.
 */
import { chinaDay } from "./chinaTime";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Wallet } from "./Wallet";

interface CheckIn {
  readonly id: string;
  readonly day: string;
  readonly daysInCycle: number;
}

/** The knowledge value for each check-in of a cycle. */
export const CHECK_IN_REWARDS = [100, 200, 100, 100, 100, 100, 400];

export class CheckIns {
  private readonly last: Collection<CheckIn>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly wallet: Wallet,
  ) {
    this.last = store.collection("check_ins");
  }

  isDoneToday(accountId: string): boolean {
    return this.last.get(accountId)?.day === chinaDay(this.clock());
  }

  /** How many days in a row, from 0 to 7, the current cycle has so far. */
  daysInCycle(accountId: string): number {
    const last = this.last.get(accountId);
    if (!last) return 0;
    if (this.isDoneToday(accountId)) return last.daysInCycle;
    const isBroken = last.day !== chinaDay(this.clock(), -1);
    // A full cycle counts as 0 from the next day on, so `checkIn` stores 1 and pays 100 again.
    return isBroken || last.daysInCycle === CHECK_IN_REWARDS.length ? 0 : last.daysInCycle;
  }

  checkIn(accountId: string): number {
    // Must come first: on a finished day 7, the count below would become 8, past the end of the
    // rewards.
    if (this.isDoneToday(accountId)) throw new Refusal(400, "今日已签到");
    const daysInCycle = this.daysInCycle(accountId) + 1;
    const reward = CHECK_IN_REWARDS[daysInCycle - 1]!;
    this.store.transaction(() => {
      this.last.put({ id: accountId, day: chinaDay(this.clock()), daysInCycle });
      this.wallet.earn(accountId, "knowledge", reward, "每日签到");
    });
    return reward;
  }
}
