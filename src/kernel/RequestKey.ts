import { makeAutoObservable, observableRef } from "mobx";
import { OneAtATime } from "./OneAtATime";

/** The state of a `RequestKey` as plain data, which a page can keep over a reload. */
export interface KeptRequestKey {
  readonly asked?: string | undefined;
  readonly key?: string;
}

/**
 * Gives each request a key. When the answer is lost and the request is sent again, the server recognises the
 * key and doesn't create or charge anything twice.
 *
 *     readonly #key = new RequestKey();
 *     await doCheckIn(this.#key.for(chinaDay()));
 *     this.#key.renew();
 */
export class RequestKey {
  kept: KeptRequestKey;
  /** For running requests with this key, so that there are never two at once. */
  readonly use = new OneAtATime();

  constructor(kept: KeptRequestKey = {}) {
    this.kept = kept;
    makeAutoObservable(this, { kept: observableRef });
  }

  for(asked?: unknown): string {
    const text = JSON.stringify(asked);
    const { key } = this.kept;
    if (key && text === this.kept.asked) return key;
    const fresh = crypto.randomUUID();
    this.kept = { asked: text, key: fresh };
    return fresh;
  }

  /** To be called after a clear answer, so that the next request gets a new key and counts as a new one. */
  renew(): void {
    this.kept = {};
  }
}
