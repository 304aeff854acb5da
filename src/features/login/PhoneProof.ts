import { makeAutoObservable, runInAction } from "mobx";
import type { Scope } from "../../kernel/Scope";
import { Countdown } from "./Countdown";
import { codeDigits, isCodeVoid } from "./loginRules";

const RESEND_AFTER_SECONDS = 60;

type Tell = (failure: unknown) => void;

/** The code from an SMS that shows whose a number is: asked for, typed, and handed in. */
export class PhoneProof {
  code = "";
  isSending = false;
  isSubmitting = false;
  readonly countdown: Countdown;
  readonly #scope: Scope;
  /** Changes with the number that the code is for. */
  #round = 0;

  constructor(scope: Scope) {
    this.#scope = scope;
    this.countdown = new Countdown(scope);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  setCode(text: string): void {
    this.code = codeDigits(text);
  }

  /** Gives whether the person has a new code now. */
  async send(order: () => Promise<void>, tell: Tell): Promise<boolean> {
    const round = this.#round;
    const isSent = await this.once("isSending", order, tell);
    // A number that was put right meanwhile has yet to get its own.
    if (!isSent || round !== this.#round) return false;
    this.setCode("");
    this.countdown.start(RESEND_AFTER_SECONDS);
    return true;
  }

  /** Whatever needs the code, or stands beside it on the same form. */
  async submit(work: () => Promise<void>, tell: Tell): Promise<void> {
    await this.once("isSubmitting", work, tell);
  }

  /** The present code is of no use any more, so that the next can be sent at once. */
  drop(): void {
    this.#round++;
    this.setCode("");
    this.countdown.stop();
  }

  private async once(
    state: "isSending" | "isSubmitting",
    work: () => Promise<void>,
    tell: Tell,
  ): Promise<boolean> {
    if (this[state]) return false;
    this[state] = true;
    try {
      await work();
      return !this.#scope.ended;
    } catch (failure) {
      if (this.#scope.ended) return false;
      tell(failure);
      if (isCodeVoid(failure)) this.drop();
      return false;
    } finally {
      runInAction(() => (this[state] = false));
    }
  }
}
