import { makeAutoObservable, observableRef } from "mobx";

/** If `refresh` fails, it sets `error` and keeps the old `value`. */
export class Loaded<Value> {
  value: Value | undefined = undefined;
  error: unknown = undefined;
  /** When the value last changed, by `performance.now()`. */
  since = -Infinity;
  #turn = 0;
  #newest: Promise<void> | undefined;
  readonly #fetch: () => Promise<Value>;

  constructor(fetch: () => Promise<Value>) {
    this.#fetch = fetch;
    makeAutoObservable(this, { value: observableRef, error: observableRef, since: false });
  }

  /** If a newer request replaces this one, waits for that one. */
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
