import { makeAutoObservable, observableRef } from "mobx";

/**
 * The latest answer of one server call. `refresh` never rejects, and when it fails, the former value stays.
 * An answer is dropped if a newer request has begun since, or if `set` has changed the value.
 */
export class Loaded<Value> {
  value: Value | undefined = undefined;
  /** Why the last request failed. */
  error: unknown = undefined;
  /** When the present value was set, by `performance.now()`. */
  since = -Infinity;
  #turn = 0;
  #newest: Promise<void> | undefined;
  readonly #fetch: () => Promise<Value>;

  constructor(fetch: () => Promise<Value>) {
    this.#fetch = fetch;
    makeAutoObservable(this, { value: observableRef, error: observableRef, since: false });
  }

  /** Loads the value again. When a newer request overtakes this one, resolves with that one. */
  refresh(): Promise<void> {
    this.#newest = this.#ask(++this.#turn);
    return this.#newest;
  }

  async #ask(turn: number): Promise<void> {
    try {
      const value = await this.#fetch();
      if (turn === this.#turn) return this.set(value);
    } catch (error) {
      if (turn === this.#turn) return this.fail(error);
    }
    await this.#newest;
  }

  set(value: Value | undefined): void {
    this.#turn++;
    this.#newest = undefined;
    if (value !== this.value) this.since = performance.now();
    this.value = value;
    this.error = undefined;
  }

  private fail(error: unknown): void {
    this.error = error;
  }
}
