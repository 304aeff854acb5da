/*
 * Keeps notices with their read and withdrawn marks, and tells the sockets of the people concerned
 * about changes. A notice to everybody is stored once and joined to a person's own ones in `for`,
 * while reading is marked per person.
 */
import { randomUUID } from "node:crypto";
import type { Relations } from "../people/Relations";
import type { Collection, Store, Stored } from "../store";
import { EVERYONE, type Notice, NOTICE_KINDS, type NoticeKind } from "./Notice";
import type { Pushes } from "./Pushes";
import type { Switchboard } from "./Switchboard";

type NewNotice = Omit<Notice, "id" | "createdAt"> & {
  readonly id?: string | undefined;
  readonly createdAt?: number | undefined;
};

export class Notices {
  private readonly notices: Collection<Notice>;
  /** One entry per reader and notice, as many people may read the same one. */
  private readonly reads: Collection<Stored>;
  /** The ids of withdrawn notices. If one comes back, as with a like that is set again, it isn't pushed again. */
  private readonly withdrawn: Collection<Stored>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly relations: Relations,
    private readonly switchboard: Switchboard,
    private readonly pushes: Pushes,
  ) {
    this.notices = store.collection("notices");
    this.reads = store.collection("read_notices");
    this.withdrawn = store.collection("withdrawn_notices");
  }

  /**
   * Stores the notice in any case, then decides how much to tell. A first like is announced and
   * may be pushed; set again after `withdraw`, it only causes "notices_changed". If it had been
   * read before, nothing is sent, since withdrawing leaves the read mark.
   */
  add({ id = randomUUID(), createdAt = this.clock(), ...details }: NewNotice): void {
    const notice = { ...details, id, createdAt };
    this.notices.put(notice);
    if (this.isRead(notice.accountId, notice)) return;
    if (this.withdrawn.get(id)) return this.tellChange(notice.accountId);
    announce(this.switchboard, notice);
    const hidden = this.relations.hiddenFrom(notice.accountId);
    if (!hidden.has(notice.fromAccountId ?? "")) this.pushes.sendNotice(notice);
  }

  /**
   * The notices are collected before they are deleted, because their owners are told afterwards,
   * once each however many went. Without a match, no frame is sent.
   */
  withdraw(field: "id" | "commentId", value: string): void {
    const meant = this.notices.where(field, value);
    for (const { id } of meant) {
      this.notices.delete(id);
      this.withdrawn.put({ id });
    }
    for (const accountId of new Set(meant.map((notice) => notice.accountId)))
      this.tellChange(accountId);
  }

  for(accountId: string, kinds: readonly NoticeKind[]): Notice[] {
    const hidden = this.relations.hiddenFrom(accountId);
    // The sort is stable, so reversing first puts the later entry ahead where times are equal: x
    // and y, both at 5, come out as y, x.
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
    const unread = notices.filter((notice) => !this.isRead(accountId, notice));
    // With nothing new to mark, the person's sockets needn't hear of a change.
    if (unread.length === 0) return;
    // One transaction, so that the marks are stored together or not at all.
    this.store.transaction(() => {
      for (const { id } of unread) this.reads.put({ id: `${accountId}:${id}` });
    });
    this.tellChange(accountId);
  }

  private tellChange(accountId: string): void {
    this.switchboard.tell(accountId, { type: "notices_changed" });
  }
}

/**
 * The kind travels as its place in `NOTICE_KINDS`: "user_follow" is sent as 2.
 */
function announce(switchboard: Switchboard, notice: Notice): void {
  const { accountId, kind, fromAccountId = "", title } = notice;
  const isForAll = accountId === EVERYONE;
  const content = {
    to_user_id: isForAll ? "" : accountId,
    message_type: NOTICE_KINDS.indexOf(kind),
    user_id: fromAccountId,
    title,
  };
  const frame = { type: "text", content };
  if (isForAll) switchboard.tellEveryone(frame);
  else switchboard.tell(accountId, frame);
}
