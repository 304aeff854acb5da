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
  #turn = 0;
  readonly #fetch: () => Promise<Value>;

  constructor(fetch: () => Promise<Value>) {
    this.#fetch = fetch;
    makeAutoObservable(this, { value: observableRef, error: observableRef });
  }

  async refresh(): Promise<void> {
    const turn = ++this.#turn;
    try {
      const value = await this.#fetch();
      if (turn === this.#turn) this.set(value);
    } catch (error) {
      if (turn === this.#turn) this.fail(error);
    }
  }

  set(value: Value | undefined): void {
    this.#turn++;
    this.value = value;
    this.error = undefined;
  }

  private fail(error: unknown): void {
    this.error = error;
  }
}
