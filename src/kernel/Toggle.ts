import { makeAutoObservable } from "mobx";

type Id = string | number;

/** Sends what is wanted, and gives what the server made of it. */
type Send<Details extends unknown[]> = (
  id: Id,
  on: boolean,
  ...details: Details
) => Promise<boolean>;

/**
 * A mark that a person sets and takes back: like, favourite, follow. A change shows at once,
 * wherever the same id is shown. Each id has one request under way; a change of mind follows it.
 *
 * `loaded` is the state that the caller's record came with. Records stay as they were loaded:
 *
 *     const likes = new Toggle(sendLike);
 *     likes.isOn(post.id, post.isLiked);
 *     likes.count(post.id, post.isLiked, post.likeCount);
 *     await likes.flip(post.id, post.isLiked);
 */
export class Toggle<Details extends unknown[] = []> {
  private readonly marks = new Map<Id, boolean>();
  readonly #running = new Map<Id, Promise<boolean>>();
  readonly #send: Send<Details>;
  #session = 0;

  constructor(send: Send<Details>) {
    this.#send = send;
    makeAutoObservable(this);
  }

  isOn(id: Id, loaded: boolean): boolean {
    return this.marks.get(id) ?? loaded;
  }

  /** How many have set the mark, this person's change included. `loadedCount` belongs to `loaded`. */
  count(id: Id, loaded: boolean, loadedCount: number): number {
    const change = Number(this.isOn(id, loaded)) - Number(loaded);
    return Math.max(0, loadedCount + change);
  }

  flip(id: Id, loaded: boolean, ...details: Details): Promise<boolean> {
    return this.set(id, loaded, !this.isOn(id, loaded), ...details);
  }

  /**
   * Gives the state that the server settled on. Rejects when the change failed and was undone;
   * only the call that began the sending does, so that one failure makes one message.
   */
  set(id: Id, loaded: boolean, on: boolean, ...details: Details): Promise<boolean> {
    const before = this.isOn(id, loaded);
    const running = this.#running.get(id);
    if (before === on && !running) return Promise.resolve(on);

    this.marks.set(id, on);
    if (running) return running.catch(() => this.isOn(id, loaded));

    const settled = this.settle(id, before, details);
    this.#running.set(id, settled);
    return settled;
  }

  /** Takes over newer news from elsewhere, unless a change under way is about to bring its own. */
  learn(id: Id, on: boolean): void {
    if (!this.#running.has(id)) this.marks.set(id, on);
  }

  /** For a change of account: forgets all marks, and ignores the answers still to come. */
  clear(): void {
    this.#session++;
    this.marks.clear();
    this.#running.clear();
  }

  private async settle(id: Id, before: boolean, details: Details): Promise<boolean> {
    const session = this.#session;
    let settled = before;
    let wish: boolean;
    try {
      do {
        wish = this.isOn(id, before);
        settled = await this.#send(id, wish, ...details);
      } while (session === this.#session && this.hasNewWish(id, wish, settled));
      return settled;
    } finally {
      if (session === this.#session) this.finish(id, settled);
    }
  }

  private hasNewWish(id: Id, sent: boolean, settled: boolean): boolean {
    const wish = this.isOn(id, settled);
    return wish !== sent && wish !== settled;
  }

  private finish(id: Id, settled: boolean): void {
    this.#running.delete(id);
    this.marks.set(id, settled);
  }
}
