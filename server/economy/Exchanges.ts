/*
 * Turns knowledge value into points at fixed steps, each with a daily limit. No counter is kept:
 * `rulesFor` counts the account's stored exchanges of the current China day, and `exchange` relies
 * on that count before it moves value in the wallet. The limits therefore renew at midnight in
 * China.
 */
import { randomUUID } from "node:crypto";
import { chinaDay } from "./chinaTime";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Wallet } from "./Wallet";

interface Exchange {
  readonly id: string;
  readonly accountId: string;
  readonly ruleId: number;
  readonly day: string;
}

/**
 * Every step trades 10 to 1. Using all of them in a day turns 1800 knowledge value into 180
 * points.
 */
const RULES = [
  { id: 1, knowledge: 100, points: 10, timesPerDay: 3 },
  { id: 2, knowledge: 500, points: 50, timesPerDay: 1 },
  { id: 3, knowledge: 1000, points: 100, timesPerDay: 1 },
];

export class Exchanges {
  private readonly exchanges: Collection<Exchange>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly wallet: Wallet,
  ) {
    this.exchanges = store.collection("exchanges");
  }

  rulesFor(accountId: string) {
    const day = chinaDay(this.clock());
    const today = this.exchanges.where("accountId", accountId).filter((each) => each.day === day);
    return RULES.map((rule) => {
      const used = today.filter(({ ruleId }) => ruleId === rule.id).length;
      return { ...rule, remainingTimes: rule.timesPerDay - used };
    });
  }

  exchange(accountId: string, ruleId: number) {
    const rule = this.rulesFor(accountId).find(({ id }) => id === ruleId);
    if (!rule) throw new Refusal(404, "档位不存在");
    if (rule.remainingTimes < 1) throw new Refusal(400, "该档位已兑换");

    const { knowledge, points } = rule;
    // Spending, earning and the record that uses up the limit go into one transaction.
    return this.store.transaction(() => {
      const spent = this.wallet.spend(accountId, "knowledge", knowledge, `兑换${points}积分`);
      this.wallet.earn(accountId, "points", points, `${knowledge}学识值兑换`);
      const day = chinaDay(this.clock());
      this.exchanges.put({ id: randomUUID(), accountId, ruleId, day });
      // The balance comes from the spending, so it is in knowledge value, not points.
      return { knowledge, points, balanceAfter: spent.balanceAfter };
    });
  }
}
