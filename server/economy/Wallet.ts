/*
 * Keeps each account's balances in two currencies, along with a log of the changes made to them.
 * Earning, recharging and spending all end in one private method, which works out the new balance
 * and stores it together with its log record. A balance is read from its own row and isn't summed
 * up from the log, so the two have to be written together. The time of a record comes from the
 * clock that the constructor receives.
 */
import { randomUUID } from "node:crypto";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";

/**
 * Knowledge value pays for lottery draws, and can be exchanged for points. Points pay for the AI's pictures and
 * videos.
 */
export type Currency = "points" | "knowledge";

export interface WalletRecord {
  readonly id: string;
  readonly accountId: string;
  readonly currency: Currency;
  readonly type: "RECHARGE" | "EARN" | "CONSUME";
  readonly description: string;
  /**
   * Signed: spending 30 of 100 is stored as -30, with a balanceAfter of 70.
   */
  readonly change: number;
  readonly balanceAfter: number;
  readonly createdAt: number;
}

interface Balance {
  readonly id: string;
  readonly amount: number;
}

const NAMES: Record<Currency, string> = { points: "积分", knowledge: "学识值" };

export class Wallet {
  private readonly balances: Collection<Balance>;
  private readonly records: Collection<WalletRecord>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
  ) {
    this.balances = store.collection("balances");
    this.records = store.collection("wallet_records");
  }

  balance(accountId: string, currency: Currency): number {
    // An account without a row has 0, so nothing has to be set up before its first change.
    return this.balances.get(`${accountId}:${currency}`)?.amount ?? 0;
  }

  earn(accountId: string, currency: Currency, amount: number, description: string): WalletRecord {
    return this.change(accountId, currency, amount, "EARN", description);
  }

  recharge(accountId: string, points: number, description: string): WalletRecord {
    return this.change(accountId, "points", points, "RECHARGE", description);
  }

  spend(accountId: string, currency: Currency, amount: number, description: string): WalletRecord {
    const current = this.balance(accountId, currency);
    // Spending the whole balance is allowed and leaves 0. The refusal comes before anything is
    // stored, and its details are named after the currency, such as required_points.
    if (current < amount)
      throw new Refusal(400, `${NAMES[currency]}不足`, `insufficient_${currency}`, {
        [`required_${currency}`]: amount,
        [`current_${currency}`]: current,
      });
    return this.change(accountId, currency, -amount, "CONSUME", description);
  }

  history(accountId: string, currency: Currency, type?: string): WalletRecord[] {
    // The sort is stable, so records of the same millisecond keep the reversed order of the store.
    return this.records
      .where("accountId", accountId)
      .filter((record) => record.currency === currency && (!type || record.type === type))
      .toReversed()
      .toSorted((one, other) => other.createdAt - one.createdAt);
  }

  private change(
    accountId: string,
    currency: Currency,
    change: number,
    type: WalletRecord["type"],
    description: string,
  ): WalletRecord {
    const balanceAfter = this.balance(accountId, currency) + change;
    const record: WalletRecord = {
      id: randomUUID(),
      accountId,
      currency,
      type,
      description,
      change,
      balanceAfter,
      createdAt: this.clock(),
    };
    // One transaction for both, or a failure between them would leave a balance that its log can't
    // explain.
    this.store.transaction(() => {
      this.balances.put({ id: `${accountId}:${currency}`, amount: balanceAfter });
      this.records.put(record);
    });
    return record;
  }
}
