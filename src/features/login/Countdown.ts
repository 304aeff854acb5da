import { makeAutoObservable } from "mobx";
import { now } from "../../kernel/clock";
import type { Scope } from "../../kernel/Scope";

const SECOND_MS = 1000;

/** Counts down by the clock, so that the seconds are right even after the phone has slept. */
export class Countdown {
  secondsLeft = 0;
  readonly #scope: Scope;
  #endsAt = 0;
  #cancelTick = () => {};

  constructor(scope: Scope) {
    this.#scope = scope;
    makeAutoObservable(this);
  }

  get isRunning(): boolean {
    return this.secondsLeft > 0;
  }

  start(seconds: number): void {
    this.secondsLeft = seconds;
    this.#endsAt = now() + seconds * SECOND_MS;
    this.tick();
  }

  stop(): void {
    this.start(0);
  }

  private tick(): void {
    this.#cancelTick();
    // Keeps the seconds from increasing if the phone's clock is set back.
    const rest = Math.max(0, Math.min(this.#endsAt - now(), this.secondsLeft * SECOND_MS));
    this.#endsAt = now() + rest;
    this.secondsLeft = Math.ceil(rest / SECOND_MS);
    if (rest > 0)
      this.#cancelTick = this.#scope.after(rest % SECOND_MS || SECOND_MS, () => this.tick());
  }
}
