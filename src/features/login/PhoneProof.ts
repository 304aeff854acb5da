import { makeAutoObservable, runInAction } from "mobx";
import type { Scope } from "../../kernel/Scope";
import { Countdown } from "./Countdown";
import { codeDigits, isCodeVoid } from "./loginRules";

const RESEND_AFTER_SECONDS = 60;

type Tell = (failure: unknown) => void;

/** An SMS code proves that a phone number is the person's own. */
export class PhoneProof {
  code = "";
  isSending = false;
  isSubmitting = false;
  readonly countdown: Countdown;
  readonly #scope: Scope;
  #round = 0;

  constructor(scope: Scope) {
    this.#scope = scope;
    this.countdown = new Countdown(scope);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  setCode(text: string): void {
    this.code = codeDigits(text);
  }

  async send(request: () => Promise<void>, tell: Tell): Promise<boolean> {
    const round = this.#round;
    const isSent = await this.once("isSending", request, tell);
    // If the number was corrected meanwhile, the new number has no code yet.
    if (!isSent || round !== this.#round) return false;
    this.setCode("");
    this.countdown.start(RESEND_AFTER_SECONDS);
    return true;
  }

  async submit(work: () => Promise<void>, tell: Tell): Promise<void> {
    await this.once("isSubmitting", work, tell);
  }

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
