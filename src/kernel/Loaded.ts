import { makeAutoObservable, observableRef } from "mobx";

/**
 * What one call of the server gives, as it was last told. Refreshing never rejects, and a failure
 * leaves what is shown. An answer that was asked for before a newer one, or before a change made
 * here, is old and dropped.
 */
export class Loaded<Value> {
  value: Value | undefined = undefined;
  /** Why the last call gave nothing. */
  error: unknown = undefined;
  /** When it came to hold the present value, by `performance.now()`. */
  since = -Infinity;
  #turn = 0;
  #newest: Promise<void> | undefined;
  readonly #fetch: () => Promise<Value>;

  constructor(fetch: () => Promise<Value>) {
    this.#fetch = fetch;
    makeAutoObservable(this, { value: observableRef, error: observableRef, since: false });
  }

  /** Ends with the answer that counts, also when a newer call has overtaken this one. */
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
