import { makeAutoObservable } from "mobx";
import { isPassing, messageOf } from "../../api/ApiError";
import { type CheckInInfo, doCheckIn, getCheckInInfo } from "../../api/checkIn";
import { session } from "../../api/Session";
import { Loaded } from "../../kernel/Loaded";
import { OneAtATime } from "../../kernel/OneAtATime";
import { RequestKey } from "../../kernel/RequestKey";
import type { Scope } from "../../kernel/Scope";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { keepFollowing } from "../followPerson";
import { chinaDay, onNewDay } from "../onNewDay";
import { ownBalance } from "../ownBalance";

/** In knowledge value, for as long as the server hasn't told. */
const REWARDS = [100, 200, 100, 100, 100, 100, 400];
const CYCLE = REWARDS.length;

/** What a guest could have. */
export const GUEST_CHECK_IN: CheckInInfo = {
  consecutiveDays: 0,
  isCheckedIn: false,
  rewardRules: [],
};

export interface CheckInDay {
  /** From 1 to 7. */
  readonly day: number;
  readonly reward: number;
  readonly isDone: boolean;
  /** The last one that was done today, or the one to do now. */
  readonly isCurrent: boolean;
}

/** The signed-in person's week of check-ins, the same wherever it shows. */
class CheckInController {
  readonly #info = new Loaded(getCheckInInfo);
  readonly #checkingIn = new OneAtATime();
  /** Browsers send a call again by themselves when its line breaks. */
  readonly #key = new RequestKey();
  /** The day that the info is about. */
  #today = chinaDay();

  constructor() {
    makeAutoObservable(this);
    session.onPersonChange(() => this.#info.set(undefined));
  }

  /** Keeps up with the person and the calendar while a page shows the week that it has asked for. */
  follow(scope: Scope): void {
    const keepUp = () => void this.refresh();
    keepFollowing(scope, { changed: keepUp, returned: keepUp });
    onNewDay(scope, keepUp);
  }

  async refresh(): Promise<void> {
    this.startNewDay();
    if (session.isAuthenticated) await this.#info.refresh();
  }

  /** For what was already asked elsewhere. */
  take(info: CheckInInfo): void {
    this.#today = chinaDay();
    this.#info.set(info);
  }

  get isCheckedInToday(): boolean {
    return this.info.isCheckedIn;
  }

  /** Whether a tap may try. Without an answer the server decides. */
  get canCheckIn(): boolean {
    return (this.isKnown || this.error !== undefined) && !this.isCheckedInToday;
  }

  /** Whether the days in a row are the person's own. */
  get isKnown(): boolean {
    return !session.isAuthenticated || this.#info.value !== undefined;
  }

  get error(): unknown {
    return this.#info.error;
  }

  get isBusy(): boolean {
    return this.#checkingIn.isBusy;
  }

  /** Days in a row in the cycle of seven. After a full one the next day begins anew. */
  get continuousDays(): number {
    const days = Math.max(this.info.consecutiveDays, 0);
    if (!this.isCheckedInToday) return days % CYCLE;
    return days === 0 ? 0 : ((days - 1) % CYCLE) + 1;
  }

  get days(): readonly CheckInDay[] {
    const { continuousDays, isCheckedInToday } = this;
    const current = isCheckedInToday ? continuousDays : continuousDays + 1;
    return this.rewards.map((reward, index) => ({
      day: index + 1,
      reward,
      isDone: index < continuousDays,
      isCurrent: index + 1 === current,
    }));
  }

  /** Gives the knowledge value that it brought. Says why when it brought none. */
  checkIn(): Promise<number | undefined> {
    return this.#checkingIn.run(async () => {
      const ownerId = session.currentUser?.id;
      const once = this.#key.for([ownerId, chinaDay()]);
      try {
        const { rewardPoints, consecutiveDays, balanceAfter } = await doCheckIn(once);
        this.#key.renew();
        ownBalance.take("knowledge", balanceAfter, ownerId);
        if (session.currentUser?.id !== ownerId) return undefined;
        this.take({ ...this.info, consecutiveDays, isCheckedIn: true });
        return rewardPoints;
      } catch (failure) {
        void ownBalance.refresh();
        // It may be done all the same, on another device or with the answer lost on its way.
        await this.refresh();
        if (session.currentUser?.id !== ownerId) return undefined;
        if (isPassing(failure) && this.isCheckedInToday)
          return this.days.find(({ isCurrent }) => isCurrent)?.reward;
        CustomSnackBar.showCenterToast(messageOf(failure, "签到失败，请稍后重试"));
        return undefined;
      }
    });
  }

  private get info(): CheckInInfo {
    return this.#info.value ?? GUEST_CHECK_IN;
  }

  private get rewards(): readonly number[] {
    const { rewardRules } = this.info;
    if (rewardRules.length === 0) return REWARDS;
    return REWARDS.map(
      (_, index) =>
        rewardRules.findLast(({ checkInDay }) => checkInDay === index + 1)?.rewardPoints ?? 0,
    );
  }

  /** Yesterday's check-in isn't today's, also without a network to ask. */
  private startNewDay(): void {
    if (this.#today === chinaDay()) return;
    this.#today = chinaDay();
    if (this.#info.value) this.#info.set({ ...this.#info.value, isCheckedIn: false });
  }
}

export const checkIn = new CheckInController();
