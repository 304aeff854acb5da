import { RateLimit } from "./RateLimit";

const WRONG = 60;
const WRONG_MS = 10 * 60_000;

/**
 * Whether a number has an account, or which password it has, can be tried out from one place only so often.
 * What turned out right, doesn't count.
 */
export class Guesses {
  private readonly wrong: RateLimit;

  constructor(clock: () => number) {
    this.wrong = new RateLimit(WRONG, WRONG_MS, "尝试次数过多，请稍后再试", clock);
  }

  /** Counted before it is known, since many may come at once. */
  async from<T>(address: string, guess: () => T | Promise<T>): Promise<T> {
    this.wrong.take(address);
    const right = await guess();
    this.wrong.giveBack(address);
    return right;
  }
}
