import { makeAutoObservable, observableRef } from "mobx";
import { OneAtATime } from "./OneAtATime";

/** Plain data, for what a page remembers over a reload. */
export interface KeptRequestKey {
  readonly asked?: string | undefined;
  readonly key?: string;
}

/**
 * Lets the server recognise a request that is sent again, because its answer was lost, from a new one:
 * what creates or pays something is then done once.
 *
 *     readonly #key = new RequestKey();
 *     await exchange(rule.id, this.#key.for(rule.id));
 *     this.#key.renew();
 */
export class RequestKey {
  /** For a `RequestKey` after a reload. */
  kept: KeptRequestKey;
  /** Two requests with the same key never overlap. */
  readonly use = new OneAtATime();

  constructor(kept: KeptRequestKey = {}) {
    this.kept = kept;
    makeAutoObservable(this, { kept: observableRef });
  }

  /** The same key as before as long as the same is asked for, or until it is renewed if nothing is named. */
  for(asked?: unknown): string {
    const text = JSON.stringify(asked);
    const { key } = this.kept;
    if (key && text === this.kept.asked) return key;
    const fresh = crypto.randomUUID();
    this.kept = { asked: text, key: fresh };
    return fresh;
  }

  /** To be called after a success: asking for the same is a new wish from here on. */
  renew(): void {
    this.kept = {};
  }
}
