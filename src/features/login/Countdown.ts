import { makeAutoObservable } from "mobx";
import { now } from "../../kernel/clock";
import type { Scope } from "../../kernel/Scope";

const SECOND_MS = 1000;

/** Counts the seconds to a moment. A phone that slept meanwhile shows the right rest when it wakes. */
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
    // It never goes up, whatever is done to the phone's clock.
    const rest = Math.max(0, Math.min(this.#endsAt - now(), this.secondsLeft * SECOND_MS));
    this.#endsAt = now() + rest;
    this.secondsLeft = Math.ceil(rest / SECOND_MS);
    if (rest > 0)
      this.#cancelTick = this.#scope.after(rest % SECOND_MS || SECOND_MS, () => this.tick());
  }
}
