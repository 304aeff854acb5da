/** Which things are marked, by id. Views follow what they read. */
export interface Marks {
  has(id: string): boolean;
  take(news: News): void;
}

/** What is known by now of each id. */
export type News = readonly (readonly [id: string, isOn: boolean])[];

/** As records tell it: some leave it out. */
type Told = readonly (readonly [id: string, isOn: boolean | undefined])[];

/** Sends what is wanted, and gives what the server made of it. */
export type Send<Details extends unknown[]> = (
  id: string,
  on: boolean,
  ...details: Details
) => Promise<boolean>;

/**
 * A mark that a person sets and takes back: like, favourite, follow. A change shows at once,
 * wherever the same id is shown. Each id has one request under way; a change of mind follows it.
 *
 *     const likes = new Toggle(marks, sendLike);
 *     likes.isOn(post.id);
 *     await likes.flip(post.id);
 *
 * Records stay as they were loaded, and never answer for a mark. Those that come from the server tell
 * what it knows:
 *
 *     const learn = likes.ask();
 *     const posts = await fetchPosts();
 *     learn(posts.map(({ id, isLiked }) => [id, isLiked]));
 */
export class Toggle<Details extends unknown[] = []> {
  readonly #marks: Marks;
  readonly #send: Send<Details>;
  readonly #running = new Map<string, Promise<boolean>>();
  /** When the server last settled a change, by the number of questions asked before. */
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

  /** How many have set the mark. `isCounted` tells whether this person was among them when `count` was loaded. */
  count(id: string, isCounted: boolean, count: number): number {
    return Math.max(0, count + Number(this.isOn(id)) - Number(isCounted));
  }

  flip(id: string, ...details: Details): Promise<boolean> {
    return this.set(id, !this.isOn(id), ...details);
  }

  /**
   * Gives the state that the server settled on. Rejects when the change failed and was undone;
   * only the call that began the sending does, so that one failure makes one message.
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
   * Call it before a request, and the function that it gives with the marks in the answer. Marks that were
   * changed here meanwhile stay as they are.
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

  /** For a change of account: ignores the answers still to come. */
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
