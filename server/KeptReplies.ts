import type Database from "better-sqlite3";
import type { Collection, Store } from "./store";

export interface KeptReply {
  readonly id: string;
  readonly callerId: string;
  readonly status: number;
  readonly payload: unknown;
  readonly at: number;
  /** A hash of the request's body without the values of its `NOTES`. If set, a repeat must have the same. */
  readonly asked?: string;
}

/** A phone that was switched off, or had no network, may repeat a request weeks later. */
const KEPT_MS = 30 * 24 * 60 * 60_000;
const MOST_OF_ONE = 10 * 1024 ** 2;

export class KeptReplies {
  private readonly replies: Collection<KeptReply>;
  private readonly sizeOf: (callerId: string) => number;
  private readonly countChanges: Database.Statement;

  constructor(
    store: Store,
    private readonly clock: () => number,
  ) {
    this.replies = store.collection("kept_replies");
    this.countChanges = store.db.prepare("SELECT total_changes()").pluck();
    this.sizeOf = this.replies.total("callerId", "octet_length(body)");
  }

  /** Grows with each change to the database. */
  get changes(): number {
    return this.countChanges.get() as number;
  }

  get(id: string): KeptReply | undefined {
    this.replies.deleteBelow("at", this.clock() - KEPT_MS);
    return this.replies.get(id);
  }

  /** Deletes the oldest replies to the same person if they take too much room, but never the last one. */
  put(reply: Omit<KeptReply, "at">): void {
    this.replies.put({ ...reply, at: this.clock() });
    const { callerId } = reply;
    while (this.sizeOf(callerId) > MOST_OF_ONE) {
      const { total } = this.replies.page({ callerId }, { page: 1, size: 1 });
      if (total === 1) return;
      const { items } = this.replies.page({ callerId }, { page: total, size: 1 });
      this.replies.delete(items[0]!.id);
    }
  }
}
