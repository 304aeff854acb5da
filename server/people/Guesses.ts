import { RateLimit } from "./RateLimit";

const WRONG = 60;
const WRONG_MS = 10 * 60_000;

/**
 * Limits how often one IP address can try a wrong password, or learn from a sign-up that a phone number has an
 * account.
 */
export class Guesses {
  private readonly wrong: RateLimit;

  constructor(clock: () => number) {
    this.wrong = new RateLimit(WRONG, WRONG_MS, "尝试次数过多，请稍后再试", clock);
  }

  /** Counts each guess at first, since many may arrive at once. It no longer counts if `guess` succeeds. */
  async from<T>(address: string, guess: () => T | Promise<T>): Promise<T> {
    this.wrong.take(address);
    const right = await guess();
    this.wrong.giveBack(address);
    return right;
  }
}
