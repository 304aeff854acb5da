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
  #asked: string | undefined;
  #key: string;

  /** Takes up what `kept` gave before a reload. */
  constructor({ asked, key = "" }: KeptRequestKey = {}) {
    this.#asked = asked;
    this.#key = key;
  }

  get kept(): KeptRequestKey {
    return { asked: this.#asked, key: this.#key };
  }

  /** The same key as before as long as the same is asked for. */
  for(asked: unknown): string {
    const text = JSON.stringify(asked);
    if (text !== this.#asked) {
      this.#asked = text;
      this.#key = crypto.randomUUID();
    }
    return this.#key;
  }

  /** To be called after a success: asking for the same is a new wish from here on. */
  renew(): void {
    this.#asked = undefined;
  }
}
