/*
 * Holds the state behind the check-in centre: daily tasks, exchange tiers and the spending under
 * way for each tier. onOpen ties the subscriptions to the scope and starts the first load, and
 * refresh fetches both lists and the balance for a person who is logged in. Accepting a task or
 * exchanging changes the local list at once, then asks the server again. A change of person
 * empties everything first.
 */
import { makeAutoObservable } from "mobx";
import { messageOf, outcomeIn } from "../../../api/ApiError";
import { acceptDailyTask, type DailyTaskItem, getDailyTasks } from "../../../api/dailyTasks";
import { doSurely } from "../../../api/doSurely";
import {
  exchange,
  type ExchangeResult,
  type ExchangeRule,
  getExchangeRules,
} from "../../../api/points";
import { session } from "../../../api/Session";
import type { PaidDecision } from "../../../kernel/Decision";
import { Loaded } from "../../../kernel/Loaded";
import { Scope } from "../../../kernel/Scope";
import { services } from "../../../kernel/ServiceLocator";
import { LastingKey } from "../../../saved/LastingKey";
import { AppLinks } from "../../../services/AppLinks";
import { checkIn } from "../../../services/checkIn/CheckInController";
import { onNewDay } from "../../../services/onNewDay";
import { ownBalance } from "../../../services/ownBalance";
import { ownedKey } from "../../../storage/owned";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { priceAmong } from "../../../ui/priceAmong";
import { spend, type Spending } from "../../../ui/spend";
import { ExchangeSuccessDialog } from "./ExchangeSuccessDialog";
import { tabOf, USUAL_TASKS } from "./tasks";

/**
 * Outlives the controllers, so a total seen on one visit is still known on the next. The keys
 * include the person, since each one uses up their own exchanges.
 */
const mostTimes = new Map<string, number>();

export class CheckInCenterController {
  readonly scope = new Scope();
  readonly #tasks = new Loaded(getDailyTasks);
  readonly #tiers = new Loaded(async () => (await getExchangeRules()).map(withTotal));
  readonly #spendings = new Map<string, Spending>();

  constructor() {
    makeAutoObservable(this);
  }

  onOpen(): void {
    checkIn.follow(this.scope);
    void checkIn.refresh();
    void this.refresh();
    this.scope.add(session.onPersonChange(() => this.changePerson()));
    onNewDay(this.scope, () => void this.refresh());
  }

  async refresh(): Promise<void> {
    if (!session.isAuthenticated) return;
    await Promise.all([this.#tasks.refresh(), this.#tiers.refresh(), ownBalance.refresh()]);
  }

  get tasks(): readonly DailyTaskItem[] {
    const tasks = this.#tasks.value ?? [];
    return tasks.length > 0 ? tasks : USUAL_TASKS;
  }

  /**
   * Guests count as known, because no tasks are loaded for them, and so does a failed load.
   * Otherwise the task buttons would stay hidden in both cases.
   */
  get areTasksKnown(): boolean {
    return (
      !session.isAuthenticated || this.#tasks.value !== undefined || this.#tasks.error !== undefined
    );
  }

  get tiers(): readonly ExchangeRule[] {
    return this.#tiers.value ?? [];
  }

  get error(): unknown {
    return this.#tasks.error ?? this.#tiers.error;
  }

  async accept({ taskType }: DailyTaskItem): Promise<void> {
    if (!(await session.login())) return;
    try {
      const accepted = await acceptDailyTask(taskType);
      // Works on the displayed tasks, so if USUAL_TASKS stood in for an empty list, they become
      // the stored value until the refresh below replaces them.
      this.#tasks.set(
        this.tasks.map((task) => (task.taskType === accepted.taskType ? accepted : task)),
      );
      CustomSnackBar.showCenterToast("接取成功");
    } catch (failure) {
      CustomSnackBar.showCenterToast(messageOf(failure, "接取失败，请稍后重试"));
    }
    void this.#tasks.refresh();
  }

  goTo(task: DailyTaskItem): void {
    services.find(AppLinks).navigateToMainTab(tabOf(task));
  }

  async exchange(tier: ExchangeRule): Promise<void> {
    const { id, knowledge, availableQuota } = tier;
    // An unknown balance doesn't stop the exchange; only a known one that is too low does.
    if (ownBalance.knowledge !== undefined && ownBalance.knowledge < knowledge)
      return CustomSnackBar.showCenterToast("学识值不足，无法兑换");

    // Taken before the wait, since another person may log in meanwhile. The new balance is then
    // still filed under the one who paid, but the list and the dialog are left alone.
    const ownerId = session.currentUser?.id;
    try {
      const result = await spend(this.spendingOn(tier), (once) => exchangeSurely(tier, once));
      if (!result) return;
      ownBalance.take("knowledge", result.balanceAfter, ownerId);
      if (session.currentUser?.id !== ownerId) return;
      this.#tiers.set(this.tiers.map((each) => (each.id === id ? usedOnce(each) : each)));
      // The exchange counts even if the page was closed while it ran; only the dialog is left out
      // then.
      if (!this.scope.ended) void ExchangeSuccessDialog.show(availableQuota, knowledge);
    } catch (failure) {
      CustomSnackBar.showCenterToast(outcomeIn(failure) ?? "兑换失败，请稍后重试");
    }
    void ownBalance.refresh();
    await this.#tiers.refresh();
  }

  /**
   * Returns the same object for the same tier and quota, so repeated attempts share one LastingKey
   * and the row shows the price that the exchange uses. A different quota under the same id counts
   * as another purchase.
   */
  spendingOn({ id, availableQuota }: ExchangeRule): Spending {
    const place = `${id} ${availableQuota}`;
    const known = this.#spendings.get(place);
    if (known) return known;
    const isSame = (tier: ExchangeRule) => tier.id === id && tier.availableQuota === availableQuota;
    const price = priceAmong(this.#tiers, (tiers) => tiers.find(isSame)?.knowledge);
    const spending = {
      price,
      currency: "学识值",
      key: new LastingKey(`exchange ${place}`),
    } as const;
    this.#spendings.set(place, spending);
    return spending;
  }

  /**
   * Clears before loading, so that the former person's tasks, tiers and spendings don't remain.
   * For a guest, refresh returns at once and the lists stay empty.
   */
  private changePerson(): void {
    this.#tasks.set(undefined);
    this.#tiers.set(undefined);
    this.#spendings.clear();
    void this.refresh();
  }
}

/** Some servers send only how many exchanges are left, so the highest number seen counts as the total. */
function withTotal(tier: ExchangeRule): ExchangeRule {
  const key = ownedKey(`${tier.id}`, session.currentUser?.id);
  // If the server gives a total of 5 and later 4, the stored 5 wins. With 0 and nothing stored,
  // the total is 1.
  const totalTimes = Math.max(tier.totalTimes, mostTimes.get(key) ?? 1);
  mostTimes.set(key, totalTimes);
  return { ...tier, totalTimes };
}

const usedOnce = (tier: ExchangeRule): ExchangeRule => ({
  ...tier,
  remainingTimes: tier.remainingTimes - 1,
});

/**
 * A drop in remainingTimes between two looks is taken as proof that the exchange happened. That
 * result is empty and carries no new balance, which is why the caller also refreshes the balance
 * afterwards.
 */
function exchangeSurely(tier: ExchangeRule, once: PaidDecision): Promise<ExchangeResult> {
  return doSurely({
    act: () => exchange(tier.id, once),
    look: async () => (await getExchangeRules()).find(({ id }) => id === tier.id),
    resultBetween: (before, after) =>
      after.remainingTimes < before.remainingTimes ? {} : undefined,
  });
}
