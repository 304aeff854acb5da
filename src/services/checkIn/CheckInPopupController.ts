/*
 * Holds the state of one check-in popup: the week's days, whether today is done, and what it
 * brought. It starts from the info it is given and doesn't load any itself; `checkIn` asks the
 * server and then updates the fields from which `days` is derived.
 */
import { makeAutoObservable } from "mobx";
import { messageOf } from "../../api/ApiError";
import { type CheckInInfo, doCheckIn } from "../../api/checkIn";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

const REWARDS = [100, 200, 100, 100, 100, 100, 400];
const WEEK = REWARDS.length;

/** What a guest could have. */
export const GUEST_CHECK_IN: CheckInInfo = {
  consecutiveDays: 0,
  isCheckedIn: false,
  rewardRules: REWARDS.map((rewardPoints, index) => ({ checkInDay: index + 1, rewardPoints })),
};

/** The week of check-ins, and today's. */
export class CheckInPopupController {
  consecutiveDays: number;
  isCheckedIn: boolean;
  /** What today's check-in has brought, once it is done here. */
  reward: number | undefined = undefined;
  busy = false;
  readonly #rewards: readonly number[];

  constructor({ consecutiveDays, isCheckedIn, rewardRules }: CheckInInfo) {
    // Capped so that a longer row shows as a full week: 9 becomes 7, and all seven days are done.
    this.consecutiveDays = Math.min(consecutiveDays, WEEK);
    this.isCheckedIn = isCheckedIn;
    // A day without a rule keeps its usual reward, so the list has seven entries even if the
    // server sent none.
    this.#rewards = REWARDS.map(
      (usual, index) =>
        rewardRules.find(({ checkInDay }) => checkInDay === index + 1)?.rewardPoints ?? usual,
    );
    makeAutoObservable(this);
  }

  get days(): { day: number; reward: number; state: "done" | "today" | "ahead" }[] {
    return this.#rewards.map((reward, index) => {
      // With 2 days and no check-in today, days 1 and 2 are done and day 3 is "today". Once
      // checked in, no day is "today" and the rest lie ahead.
      const isNext = index === this.consecutiveDays && !this.isCheckedIn;
      const state = index < this.consecutiveDays ? "done" : isNext ? "today" : "ahead";
      return { day: index + 1, reward, state };
    });
  }

  async checkIn(): Promise<void> {
    this.setBusy(true);
    try {
      const { consecutiveDays, rewardPoints } = await doCheckIn();
      this.succeed(consecutiveDays, rewardPoints);
    } catch (failure) {
      CustomSnackBar.showCenterToast(messageOf(failure));
    } finally {
      this.setBusy(false);
    }
  }

  private succeed(consecutiveDays: number, reward: number): void {
    // Sets all three within one MobX action, so observers never see the new count without its
    // reward. After an `await`, `checkIn` itself no longer runs in an action, which is why it
    // changes state through methods like this one.
    Object.assign(this, { consecutiveDays, reward, isCheckedIn: true });
  }

  private setBusy(busy: boolean): void {
    this.busy = busy;
  }
}
