/*
 * Holds the signed-in person's check-ins and does today's. What the server last told sits in
 * `#info`, and the getters derive the count, the days and the button's state from it, with guest
 * values where there is none. A change of person empties it, and a new day in China clears only
 * today's mark. `follow` keeps it fresh for as long as the scope lasts; `checkIn` writes its
 * result into the same place.
 */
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

/** The rewards of the seven days, in knowledge value. Used while the server has sent none. */
const REWARDS = [100, 200, 100, 100, 100, 100, 400];
const CYCLE = REWARDS.length;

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
  /** Whether this day is today. */
  readonly isCurrent: boolean;
}

class CheckInController {
  readonly #info = new Loaded(getCheckInInfo);
  readonly #checkingIn = new OneAtATime();
  readonly #key = new RequestKey();
  /** The day, in China, that `#info` is about. */
  #today = chinaDay();

  constructor() {
    makeAutoObservable(this);
    // Emptied at once, so nobody sees another's check-ins. Until the next answer `isKnown` is
    // false for a signed-in person.
    session.onPersonChange(() => this.#info.set(undefined));
  }

  follow(scope: Scope): void {
    const keepUp = () => void this.refresh();
    keepFollowing(scope, { changed: keepUp, returned: keepUp });
    onNewDay(scope, keepUp);
  }

  async refresh(): Promise<void> {
    // Comes before the request, so the new day counts even while the server is slow or failing.
    this.startNewDay();
    if (session.isAuthenticated) await this.#info.refresh();
  }

  take(info: CheckInInfo): void {
    // Set along with the info, or the next refresh could take fresh info for yesterday's and clear
    // its mark.
    this.#today = chinaDay();
    this.#info.set(info);
  }

  get isCheckedInToday(): boolean {
    return this.info.isCheckedIn;
  }

  get canCheckIn(): boolean {
    return this.isKnown && !this.isCheckedInToday;
  }

  get isKnown(): boolean {
    // Guests have nothing to load, so their state counts as known.
    return !session.isAuthenticated || this.#info.value !== undefined;
  }

  get error(): unknown {
    return this.#info.error;
  }

  get isBusy(): boolean {
    return this.#checkingIn.isBusy;
  }

  /** The days in a row, up to 7. On the eighth day the count begins again. */
  get continuousDays(): number {
    const days = Math.max(this.info.consecutiveDays, 0);
    // Not yet checked in, 7 days give 0, so day 1 is next. Once checked in, 7 must stay 7 and 8
    // become 1, hence the shift by one below.
    if (!this.isCheckedInToday) return days % CYCLE;
    return days === 0 ? 0 : ((days - 1) % CYCLE) + 1;
  }

  get days(): readonly CheckInDay[] {
    const { continuousDays, isCheckedInToday, isKnown } = this;
    // After the check-in today is the last day done, before it the one after that. With 3 days and
    // no check-in yet, days 1 to 3 are done and day 4 is current.
    const current = isCheckedInToday ? continuousDays : continuousDays + 1;
    return this.rewards.map((reward, index) => ({
      day: index + 1,
      reward,
      isDone: index < continuousDays,
      isCurrent: isKnown && index + 1 === current,
    }));
  }

  /** Returns the knowledge value earned. */
  checkIn(): Promise<number | undefined> {
    return this.#checkingIn.run(async () => {
      const ownerId = session.currentUser?.id;
      // Made from the person and the day in China. It is renewed only after a success, so a try
      // after a failure on the same day still asks with the same two values and no renewal
      // between.
      const once = this.#key.for([ownerId, chinaDay()]);
      try {
        const { rewardPoints, consecutiveDays, balanceAfter } = await doCheckIn(once);
        this.#key.renew();
        // Filed under the person who checked in, so it may come before the test for a change of
        // person.
        ownBalance.take("knowledge", balanceAfter, ownerId);
        // Someone else may have signed in during the request; their info must not get this result.
        if (session.currentUser?.id !== ownerId) return undefined;
        this.take({ ...this.info, consecutiveDays, isCheckedIn: true });
        return rewardPoints;
      } catch (failure) {
        void ownBalance.refresh();
        // The person may be checked in all the same.
        await this.refresh();
        if (session.currentUser?.id !== ownerId) return undefined;
        // A passing failure may hide a check-in that went through. If the refresh shows it, the
        // reward is read from the current day, since the answer that named it is lost. Other
        // failures end in the message below.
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
    // Without rules from the server the usual rewards apply. With rules, a day they leave out is
    // worth 0, and the last of several rules for one day wins.
    if (rewardRules.length === 0) return REWARDS;
    return REWARDS.map(
      (_, index) =>
        rewardRules.findLast(({ checkInDay }) => checkInDay === index + 1)?.rewardPoints ?? 0,
    );
  }

  /** Clears yesterday's check-in after midnight, even if the server can't be reached. */
  private startNewDay(): void {
    if (this.#today === chinaDay()) return;
    this.#today = chinaDay();
    // The count stays: after a check-in on day 3, days 1 to 3 remain done and day 4 becomes
    // current. With no info loaded there is no mark to clear.
    if (this.#info.value) this.#info.set({ ...this.#info.value, isCheckedIn: false });
  }
}

export const checkIn = new CheckInController();
