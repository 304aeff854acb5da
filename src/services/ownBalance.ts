/*
 * Keeps the points and knowledge value of the signed-in person for the views that observe them.
 * Amounts arrive through `refresh`, which asks for both, or through `take`, and are stored by
 * currency and owner, so the getters show only the current person's. After the first `refresh`,
 * the listeners set up in `start` repeat it when the person or the day changes.
 */
import { makeAutoObservable } from "mobx";
import { isPassing } from "../api/ApiError";
import { getCheckInInfo } from "../api/checkIn";
import { getKnowledgeRecord, type PointRecord, RecordType } from "../api/points";
import { session } from "../api/Session";
import { getAvailableQuotaPoints } from "../api/getAvailableQuotaPoints";
import type { Scope } from "../kernel/Scope";
import { onServersReturn } from "../platform/serversReturn";
import { ownedKey } from "../storage/owned";
import { onNewDay } from "./onNewDay";

/**
 * Points pay for AI pictures and videos. Knowledge value is earned, pays for lottery draws, and can be
 * exchanged for points.
 */
export type Currency = "points" | "knowledge";

export const NAMES: Record<Currency, string> = { points: "积分", knowledge: "学识值" };

const ASK: Record<Currency, () => Promise<number | undefined>> = {
  points: getAvailableQuotaPoints,
  // A balance of 0 counts as an answer. Only a missing one leads to the records.
  knowledge: async () => (await getCheckInInfo()).knowledgeBalance ?? knowledgeInRecords(),
};

const RECORDS = 100;
const MOST_PAGES = 50;

/**
 * Takes the balance from the first record if it is there, or else adds up the changes: 30 earned
 * and 10 consumed give 20. It reads at most 50 pages of 100 records, so a longer history is summed
 * only in part.
 */
async function knowledgeInRecords(): Promise<number> {
  let sum = 0;
  for (let page = 1; page <= MOST_PAGES; page++) {
    const { items, hasMore } = await getKnowledgeRecord(page, RECORDS);
    const left = items[0]?.lastQuota ?? 0;
    // A missing balance also reads as 0 here, so 0 isn't trusted and the sum decides.
    if (page === 1 && left > 0) return left;
    sum += items.map(signedAmount).reduce((one, other) => one + other, 0);
    if (!hasMore || items.length === 0) break;
  }
  return sum;
}

/**
 * The type decides the sign of what was consumed, so 10 and -10 both count as -10.
 */
const signedAmount = ({ recordType, changeAmount }: PointRecord) =>
  recordType === RecordType.consume ? -Math.abs(changeAmount) : changeAmount;

class OwnBalance {
  private readonly amounts = new Map<string, number>();
  /** Counts requests and updates of each balance, so that an outdated answer can be dropped. */
  readonly #latest: Record<Currency, number> = { points: 0, knowledge: 0 };
  /**
   * Set by the first `refresh`. Until then, a new person or a new day causes no requests.
   */
  #isShown = false;
  #cancelRetry = () => {};

  constructor() {
    makeAutoObservable(this);
  }

  start(scope: Scope): void {
    const keepUp = () => void (this.#isShown && this.refresh());
    scope.add(session.onPersonChange(keepUp));
    onNewDay(scope, keepUp);
  }

  get points(): number | undefined {
    return this.amountOf("points");
  }

  get knowledge(): number | undefined {
    return this.amountOf("knowledge");
  }

  /** Never rejects: after a failure the known balances stay. */
  async refresh(): Promise<void> {
    this.#isShown = true;
    await Promise.all([this.ask("points"), this.ask("knowledge")]);
  }

  /** Sets a balance that the server has told, for example in the answer to a check-in. */
  take(currency: Currency, amount: number | undefined, ownerId = session.currentUser?.id): void {
    if (amount === undefined || ownerId === undefined) return;
    // Outdates any request under way: if one has turn 3, this makes the count 4, and its answer is
    // dropped.
    this.#latest[currency]++;
    this.amounts.set(ownedKey(currency, ownerId), amount);
  }

  private amountOf(currency: Currency): number | undefined {
    const ownerId = session.currentUser?.id;
    return ownerId === undefined ? undefined : this.amounts.get(ownedKey(currency, ownerId));
  }

  private refreshLater(): void {
    // Both balances may fail at once, and cancelling the earlier retry leaves just one waiting.
    this.#cancelRetry();
    this.#cancelRetry = onServersReturn(() => void this.refresh());
  }

  private async ask(currency: Currency): Promise<void> {
    // Read before the request, so that the answer is stored for the person it was asked for, even
    // if another has signed in since.
    const ownerId = session.currentUser?.id;
    if (ownerId === undefined) return;
    const turn = ++this.#latest[currency];
    try {
      const amount = await ASK[currency]();
      if (turn === this.#latest[currency]) this.take(currency, amount, ownerId);
    } catch (failure) {
      // Only a passing failure is tried again when the servers return. Others wait for the next
      // `refresh`.
      if (isPassing(failure)) this.refreshLater();
    }
  }
}

export const ownBalance = new OwnBalance();
