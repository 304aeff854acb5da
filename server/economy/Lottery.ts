/*
 * Sells draws for knowledge value and gives out prizes by weighted chance. `draw` checks the daily
 * limit, takes the price, picks a random ticket and lets `prizeOf` map it to a prize, which
 * `award` records and pays. The stored draws are also the only source for the daily limit and the
 * lists of winners.
 */
import { randomInt, randomUUID } from "node:crypto";
import { chinaDay } from "./chinaTime";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Wallet } from "./Wallet";

export interface Prize {
  readonly id: number;
  readonly name: string;
  /** On average, how many of a thousand draws win this prize. */
  readonly chances: number;
  /** The least and the most knowledge value that the prize gives. Missing for things, such as headphones. */
  readonly knowledge?: readonly [number, number];
}

export interface Draw {
  readonly id: string;
  readonly accountId: string;
  /**
   * The name is stored beside the id, so a draw can be shown without the prize table.
   */
  readonly prizeId: number;
  readonly prizeName: string;
  readonly isPhysical: boolean;
  /** The knowledge value won. */
  readonly amount: number;
  readonly createdAt: number;
}

/**
 * The order decides which tickets belong to which prize, but not how likely it is. The chances add
 * up to 1000.
 */
export const PRIZES: readonly Prize[] = [
  { id: 1, name: "100学识值", chances: 180, knowledge: [100, 100] },
  { id: 2, name: "苹果AirPods耳机", chances: 1 },
  { id: 3, name: "历史人物盲盒", chances: 3 },
  { id: 4, name: "一套博物馆联名周边", chances: 3 },
  { id: 5, name: "200学识值", chances: 60, knowledge: [200, 200] },
  { id: 6, name: "文物复刻摆件", chances: 2 },
  { id: 7, name: "50学识值", chances: 300, knowledge: [50, 50] },
  { id: 8, name: "智能运动手表", chances: 1 },
  { id: 9, name: "10-50随机学识值", chances: 450, knowledge: [10, 50] },
];

/**
 * Must equal the sum of all `chances`: a ticket beyond the sum would find no prize.
 */
export const TICKETS = 1000;
/**
 * A draw gives back 58.5 knowledge value on average.
 */
export const COST_PER_DRAW = 100;
const DRAWS_PER_DAY = 2;

export class Lottery {
  private readonly draws: Collection<Draw>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly wallet: Wallet,
  ) {
    this.draws = store.collection("draws");
  }

  remainingDraws(accountId: string): number {
    const today = chinaDay(this.clock());
    const used = this.drawsOf(accountId).filter(({ createdAt }) => chinaDay(createdAt) === today);
    // `award` stores draws without checking the limit, and they count here too, so the difference
    // could fall below 0.
    return Math.max(0, DRAWS_PER_DAY - used.length);
  }

  drawsOf(accountId: string): Draw[] {
    return this.draws.where("accountId", accountId).toReversed();
  }

  latestDraws(count: number): Draw[] {
    return this.draws.all().slice(-count).toReversed();
  }

  draw(accountId: string): Draw {
    if (this.remainingDraws(accountId) < 1) throw new Refusal(400, "剩余抽奖机会已用完");
    return this.store.transaction(() => {
      this.wallet.spend(accountId, "knowledge", COST_PER_DRAW, "抽奖");
      // `award` opens a transaction of its own inside this one.
      return this.award(accountId, prizeOf(randomInt(TICKETS)));
    });
  }

  award(accountId: string, prize: Prize): Draw {
    // Things get the range 0 to 0. As `randomInt` excludes its upper bound, `most + 1` makes the
    // amount 0 for them, exactly 100 for [100, 100], and 10 to 50 for the random prize.
    const [least, most] = prize.knowledge ?? [0, 0];
    const draw: Draw = {
      id: randomUUID(),
      accountId,
      prizeId: prize.id,
      prizeName: prize.name,
      isPhysical: !prize.knowledge,
      amount: randomInt(least, most + 1),
      createdAt: this.clock(),
    };
    this.store.transaction(() => {
      this.draws.put(draw);
      if (draw.amount) this.wallet.earn(accountId, "knowledge", draw.amount, "抽奖奖励");
    });
    return draw;
  }
}

/** The prize for a ticket's number, counted from 0. Each prize has as many tickets as `chances`. */
export function prizeOf(ticket: number): Prize {
  // The sum grows while `find` walks the table. Tickets 0 to 179 win prize 1, ticket 180 prize 2,
  // and 181 to 183 prize 3.
  let tickets = 0;
  return PRIZES.find(({ chances }) => ticket < (tickets += chances))!;
}
