export interface Marks {
  has(id: string): boolean;
  take(news: News): void;
}

export type News = readonly (readonly [id: string, isOn: boolean])[];

/** `isOn` is undefined if a loaded record doesn't say whether it is marked. */
type Told = readonly (readonly [id: string, isOn: boolean | undefined])[];

/** Sends the wanted state, and gives the state that the server then has. */
export type Send<Details extends unknown[]> = (
  id: string,
  on: boolean,
  ...details: Details
) => Promise<boolean>;

/**
 * A mark that the user sets and takes back, such as a like or a follow. A change shows at once, before the
 * server has answered.
 *
 *     const likes = new Toggle(marks, sendLike);
 *     likes.isOn(post.id);
 *     await likes.flip(post.id);
 *
 * Loaded records aren't updated, so ask `isOn` and not the record. When records arrive, pass their marks on:
 *
 *     const learn = likes.ask();
 *     const posts = await fetchPosts();
 *     learn(posts.map(({ id, isLiked }) => [id, isLiked]));
 */
export class Toggle<Details extends unknown[] = []> {
  readonly #marks: Marks;
  readonly #send: Send<Details>;
  readonly #running = new Map<string, Promise<boolean>>();
  /**
   * For each id, the value of `#questions` when its last change was settled. Answers to older questions are
   * ignored.
   */
  readonly #settledAt = new Map<string, number>();
  #questions = 0;
  #session = 0;

  constructor(marks: Marks, send: Send<Details>) {
    this.#marks = marks;
    this.#send = send;
  }

  isOn(id: string): boolean {
    return this.#marks.has(id);
  }

  /** How many people have set the mark. `isCounted` tells whether `count` already includes this user. */
  count(id: string, isCounted: boolean, count: number): number {
    return Math.max(0, count + Number(this.isOn(id)) - Number(isCounted));
  }

  flip(id: string, ...details: Details): Promise<boolean> {
    return this.set(id, !this.isOn(id), ...details);
  }

  /**
   * If several taps share a request that fails, only the first call rejects, so that the user sees one
   * message.
   */
  set(id: string, on: boolean, ...details: Details): Promise<boolean> {
    const before = this.isOn(id);
    const running = this.#running.get(id);
    if (before === on && !running) return Promise.resolve(on);

    this.#marks.take([[id, on]]);
    if (running) return running.catch(() => this.isOn(id));

    const settled = this.settle(id, before, details);
    this.#running.set(id, settled);
    return settled;
  }

  /**
   * Call this before a request, and pass the marks in the answer to the returned function. That function
   * ignores marks that the user has changed meanwhile.
   */
  ask(): (told: Told) => void {
    const session = this.#session;
    const question = ++this.#questions;
    const isNews = (entry: Told[number]): entry is News[number] => {
      const [id, isOn] = entry;
      const settledAt = this.#settledAt.get(id) ?? 0;
      return isOn !== undefined && !this.#running.has(id) && settledAt < question;
    };
    return (told) => {
      if (session === this.#session) this.#marks.take(told.filter(isNews));
    };
  }

  /** Ignores the answers of running requests, for a change of account. */
  clear(): void {
    this.#session++;
    this.#running.clear();
  }

  private async settle(id: string, before: boolean, details: Details): Promise<boolean> {
    const session = this.#session;
    let settled = before;
    let wish: boolean;
    try {
      do {
        wish = this.isOn(id);
        settled = await this.#send(id, wish, ...details);
      } while (session === this.#session && this.hasNewWish(id, wish, settled));
      return settled;
    } finally {
      if (session === this.#session) this.finish(id, settled);
    }
  }

  private hasNewWish(id: string, sent: boolean, settled: boolean): boolean {
    const wish = this.isOn(id);
    return wish !== sent && wish !== settled;
  }

  private finish(id: string, settled: boolean): void {
    this.#running.delete(id);
    this.#settledAt.set(id, this.#questions);
    this.#marks.take([[id, settled]]);
  }
}
