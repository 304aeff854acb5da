import { RateLimit } from "./RateLimit";

const WRONG = 60;
const WRONG_MS = 10 * 60_000;

/**
 * Limits how often one IP address can guess a password, or whether a phone number has an account. Right
 * guesses don't count.
 */
export class Guesses {
  private readonly wrong: RateLimit;

  constructor(clock: () => number) {
    this.wrong = new RateLimit(WRONG, WRONG_MS, "尝试次数过多，请稍后再试", clock);
  }

  /** Counts the guess before knowing whether it is right, since many may arrive at once. */
  async from<T>(address: string, guess: () => T | Promise<T>): Promise<T> {
    this.wrong.take(address);
    const right = await guess();
    this.wrong.giveBack(address);
    return right;
  }
}
