import { makeAutoObservable, observableRef } from "mobx";

/**
 * What one call of the server gives, as it was last told. Refreshing never rejects, and a failure
 * leaves what is shown. An answer that was asked for before a newer one, or before a change made
 * here, is old and dropped.
 */
export class Loaded<Value> {
  value: Value | undefined = undefined;
  hasFailed = false;
  #turn = 0;
  readonly #fetch: () => Promise<Value>;

  constructor(fetch: () => Promise<Value>) {
    this.#fetch = fetch;
    makeAutoObservable(this, { value: observableRef });
  }

  async refresh(): Promise<void> {
    const turn = ++this.#turn;
    try {
      const value = await this.#fetch();
      if (turn === this.#turn) this.set(value);
    } catch {
      if (turn === this.#turn) this.fail();
    }
  }

  set(value: Value | undefined): void {
    this.#turn++;
    this.value = value;
    this.hasFailed = false;
  }

  private fail(): void {
    this.hasFailed = true;
  }
}
