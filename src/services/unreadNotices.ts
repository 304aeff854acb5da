import { makeAutoObservable, observableRef } from "mobx";
import { isPassing } from "../api/ApiError";
import { MESSAGE_TYPES, type MessageApiRecord } from "../api/MessageApiRecord";
import type { MessageHomeSnapshot } from "../api/MessageHomeSnapshot";
import { getMessageHome } from "../api/messages";
import { session } from "../api/Session";
import { now } from "../kernel/clock";
import { onServersReturn } from "../platform/serversReturn";
import type { NewsMessage } from "./NewsMessage";

const ALL_TYPES: readonly number[] = Object.values(MESSAGE_TYPES);

type Latest = Pick<MessageApiRecord, "title" | "content" | "createdAt">;

/** Counts the signed-in person's unread notices, by `MESSAGE_TYPES`. */
export class UnreadNotices {
  isKnown = false;

  private readonly counts = new Map<number, number>();
  private readonly latest = new Map<number, Latest>();
  /** For each list that is being opened, the types of its notices. */
  private opening: readonly (readonly number[])[] = [];

  /** The types of notices in the lists that were just opened. */
  readonly #justRead = new Set<number>();
  /** How many notices of each type the server counts as unread although they were read. */
  readonly #stillCounted = new Map<number, number>();
  /** So that an older answer can be dropped. */
  #changes = 0;
  #refreshing: Promise<void> | undefined;
  /** Always the same function, so that `onServersReturn` calls it only once after several failures. */
  readonly #tryAgain = () => void this.refresh();

  constructor() {
    makeAutoObservable<this, "opening">(this, { opening: observableRef });
  }

  get total(): number {
    return this.countOf(ALL_TYPES);
  }

  countOf(types: readonly number[]): number {
    const beingRead = this.opening.flat();
    const unread = types.filter((type) => !beingRead.includes(type));
    return unread.reduce((sum, type) => sum + Math.max(0, this.counts.get(type) ?? 0), 0);
  }

  latestOf(type: number): Latest | undefined {
    return this.latest.get(type);
  }

  refresh(): Promise<void> {
    this.#changes++;
    this.#refreshing ??= this.ask();
    return this.#refreshing;
  }

  hear({ messageType: type, title }: NewsMessage): void {
    if (!ALL_TYPES.includes(type)) return;
    this.counts.set(type, (this.counts.get(type) ?? 0) + 1);
    const { title: lastTitle = "", content = "" } = this.latest.get(type) ?? {};
    this.latest.set(type, { title: title || lastTitle, content, createdAt: new Date(now()) });
    void this.refresh();
  }

  /** The notices count as read at once, and as unread again if `open` fails. */
  async read<List>(types: readonly number[], open: () => Promise<List>): Promise<List> {
    this.opening = [...this.opening, types];
    try {
      const list = await open();
      this.forget(types);
      for (const type of types) this.#justRead.add(type);
      return list;
    } finally {
      this.opened(types);
    }
  }

  restart(): void {
    this.forget(ALL_TYPES);
    this.latest.clear();
    this.#justRead.clear();
    this.#stillCounted.clear();
    this.isKnown = false;
    this.#changes++;
  }

  private async ask(): Promise<void> {
    let known: number;
    do {
      known = this.#changes;
      const home = await (session.isAuthenticated &&
        getMessageHome().catch((failure: unknown) => this.makeUpFor(failure)));
      if (home && known === this.#changes) this.take(home);
    } while (known !== this.#changes);
    this.#refreshing = undefined;
  }

  private makeUpFor(failure: unknown): undefined {
    this.#justRead.clear();
    if (isPassing(failure)) onServersReturn(this.#tryAgain);
  }

  private take(home: MessageHomeSnapshot): void {
    this.isKnown = true;
    for (const type of ALL_TYPES) {
      this.counts.set(type, this.unreadIn(home, type));
      const latest = home.latestOf(type);
      if (latest) this.latest.set(type, latest);
      else this.latest.delete(type);
    }
  }

  private unreadIn(home: MessageHomeSnapshot, type: number): number {
    const count = home.countOf(type);
    // After the list was opened, the server may still count its notices as unread.
    if (this.#justRead.delete(type))
      this.#stillCounted.set(type, count - (this.counts.get(type) ?? 0));
    const read = Math.min(count, this.#stillCounted.get(type) ?? 0);
    this.#stillCounted.set(type, read);
    return count - read;
  }

  private forget(types: readonly number[]): void {
    for (const type of types) this.counts.delete(type);
  }

  private opened(types: readonly number[]): void {
    this.opening = this.opening.filter((each) => each !== types);
    void this.refresh();
  }
}

export const unreadNotices = new UnreadNotices();
session.onPersonChange(() => unreadNotices.restart());
