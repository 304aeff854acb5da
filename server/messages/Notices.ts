import { randomUUID } from "node:crypto";
import { EVERYONE, type Notice, type NoticeKind } from "./Notice";
import type { Relations } from "../people/Relations";
import type { Collection, Store, Stored } from "../store";

/** What people are told, and what they have read of it. */
export class Notices {
  private readonly notices: Collection<Notice>;
  /** One entry per reader and notice, as many people may read the same one. */
  private readonly reads: Collection<Stored>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly relations: Relations,
    private readonly onAdded: (notice: Notice) => void,
  ) {
    this.notices = store.collection("notices");
    this.reads = store.collection("read_notices");
  }

  add(details: Omit<Notice, "id" | "createdAt">, createdAt = this.clock()): void {
    const notice = { ...details, id: randomUUID(), createdAt };
    this.notices.put(notice);
    this.onAdded(notice);
  }

  addFollow(fan: { readonly id: string; readonly name: string }, followedId: string): void {
    this.add({
      accountId: followedId,
      kind: "user_follow",
      fromAccountId: fan.id,
      title: fan.name,
      content: "关注了你",
    });
  }

  /** For an act that was undone, such as a follow: nobody needs to hear of it any more. */
  withdraw(accountId: string, isMeant: (notice: Notice) => boolean): void {
    for (const notice of this.notices.where("accountId", accountId).filter(isMeant))
      this.notices.delete(notice.id);
  }

  /** The newest first. */
  for(accountId: string, kinds: readonly NoticeKind[]): Notice[] {
    const hidden = this.relations.hiddenFrom(accountId);
    return [...this.forEveryone(), ...this.notices.where("accountId", accountId)]
      .filter(({ kind, fromAccountId }) => kinds.includes(kind) && !hidden.has(fromAccountId ?? ""))
      .toReversed()
      .toSorted((a, b) => b.createdAt - a.createdAt);
  }

  forEveryone(): Notice[] {
    return this.notices.where("accountId", EVERYONE);
  }

  isRead(accountId: string, notice: Notice): boolean {
    return this.reads.get(`${accountId}:${notice.id}`) !== undefined;
  }

  markRead(accountId: string, notices: readonly Notice[]): void {
    this.store.transaction(() => {
      for (const { id } of notices) this.reads.put({ id: `${accountId}:${id}` });
    });
  }
}
