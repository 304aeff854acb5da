/** The ids that are marked. Observable, so that views update. */
export interface Marks {
  has(id: string): boolean;
  take(news: News): void;
}

/** What the server says about each id. */
export type News = readonly (readonly [id: string, isOn: boolean])[];

/** The marks as records have them. Some records don't say. */
type Told = readonly (readonly [id: string, isOn: boolean | undefined])[];

/** Sends the wanted state, and gives the state that the server then has. */
export type Send<Details extends unknown[]> = (
  id: string,
  on: boolean,
  ...details: Details
) => Promise<boolean>;

/**
 * A mark that the user sets and takes back, such as a like or a follow. A change shows at once, wherever the
 * same id is shown. Each id has at most one request running: if the user taps again, the new state is sent
 * afterwards.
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
   * For each id, how many `ask` calls had begun when its last change was settled. Answers to those calls are
   * older than the change, and ignored.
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
   * Gives the state that the server settled on. Rejects when the change failed and was undone. When several
   * taps share a request, only the first call rejects, so that the user sees one message.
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
   * To be called before a request. Pass the marks in its answer to the returned function, which ignores those
   * that were changed here meanwhile.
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
