/*
 * Stores one-to-one messages in SQLite, numbered within each conversation, along with a `chats`
 * row per side that holds the time of the latest message. `add` first turns away receivers who
 * can't be written to, then writes the message and both rows in one transaction, so that lists and
 * messages can't drift apart. `chatsOf` pages through the rows, `history` through the messages.
 * Conversation ids are derived from the two people's ids, and `peerIn` takes them apart again.
 */
import type Database from "better-sqlite3";
import { Refusal } from "../Refusal";
import type { Accounts } from "../people/Accounts";
import { isOfficial } from "../people/officialAccount";
import type { Relations } from "../people/Relations";
import type { Store } from "../store";

export interface DirectMessage {
  /** Made of the sender's id and `clientMessageId`, so that a message sent twice is the same message. */
  readonly id: string;
  readonly conversationId: string;
  /** The message's place in the conversation, counted from 1 without gaps. */
  readonly seq: number;
  /**
   * Needs to be unique per sender only: "7" from a and "7" from b give the ids "a:7" and "b:7".
   */
  readonly clientMessageId: string;
  readonly senderId: string;
  readonly receiverId: string;
  readonly type: "text" | "image";
  /** The text, or the address of the picture. */
  readonly content: string;
  readonly createdAt: number;
  /**
   * Null until `markRead` covers the message; later calls leave the first time in place.
   */
  readonly readAt: number | null;
}

export type MessageDraft = Pick<
  DirectMessage,
  "clientMessageId" | "receiverId" | "type" | "content"
>;

export interface Chat {
  readonly conversationId: string;
  readonly peerId: string;
  /** When the latest message was sent: 0 before the first one. */
  readonly latestAt: number;
}

/**
 * `chats` has a row for each person in a conversation, so that lists of conversations can be sorted without
 * reading their messages.
 */
const TABLES = `
  CREATE TABLE IF NOT EXISTS direct_messages (
    conversationId TEXT NOT NULL,
    seq INTEGER NOT NULL,
    id TEXT NOT NULL UNIQUE,
    clientMessageId TEXT NOT NULL,
    senderId TEXT NOT NULL,
    receiverId TEXT NOT NULL,
    type TEXT NOT NULL,
    content TEXT NOT NULL,
    createdAt INTEGER NOT NULL,
    readAt INTEGER,
    PRIMARY KEY (conversationId, seq)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS unread_direct_messages
    ON direct_messages (conversationId, receiverId, seq) WHERE readAt IS NULL;
  CREATE INDEX IF NOT EXISTS sent_pictures
    ON direct_messages (senderId, content) WHERE type = 'image';

  CREATE TABLE IF NOT EXISTS chats (
    accountId TEXT NOT NULL,
    peerId TEXT NOT NULL,
    latestAt INTEGER NOT NULL,
    hasWritten INTEGER NOT NULL,
    PRIMARY KEY (accountId, peerId)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS newest_chats ON chats (accountId, latestAt, peerId);
`;

export class DirectMessages {
  private readonly db: Database.Database;

  constructor(
    store: Store,
    private readonly clock: () => number,
    private readonly accounts: Accounts,
    private readonly relations: Relations,
  ) {
    this.db = store.db;
    this.db.exec(TABLES);
  }

  /**
   * A repeated `clientMessageId` yields the stored message, whatever the new draft says. That
   * check comes before `refuseUnreachable`, so a client that sends again after a lost answer gets
   * its message back even if it has been blocked meanwhile.
   */
  add(
    senderId: string,
    draft: MessageDraft,
    createdAt = this.clock(),
  ): { message: DirectMessage; isDuplicate: boolean } {
    const { receiverId, clientMessageId } = draft;
    const id = `${senderId}:${clientMessageId}`;
    const former = this.db.prepare("SELECT * FROM direct_messages WHERE id = ?").get(id);
    if (former) return { message: former as DirectMessage, isDuplicate: true };
    this.refuseUnreachable(senderId, receiverId);

    return this.db.transaction(() => {
      const conversationId = conversationOf(senderId, receiverId);
      // Reading the last number and inserting the next belong in one transaction, as the primary
      // key allows each number once per conversation. An empty conversation starts at 0 + 1 = 1.
      const seq = (this.latest(conversationId)?.seq ?? 0) + 1;
      const place = { id, conversationId, seq };
      const message = { ...draft, ...place, senderId, createdAt, readAt: null };
      this.db
        .prepare(
          `INSERT INTO direct_messages VALUES (@conversationId, @seq, @id, @clientMessageId,
             @senderId, @receiverId, @type, @content, @createdAt, @readAt)`,
        )
        .run(message);
      // Only the sender's row records having written, which `isStranger` relies on.
      this.touch(senderId, receiverId, createdAt, true);
      this.touch(receiverId, senderId, createdAt, false);
      return { message, isDuplicate: false };
    })();
  }

  /**
   * `after` is the last chat of the previous page. Comparing pairs continues behind it even where
   * times are equal: after (500, "m"), the chat (500, "k") still qualifies, but (500, "p")
   * doesn't. Blocked people without a chat are added with the time 0, so they come last.
   */
  chatsOf(accountId: string, limit: number, after?: Pick<Chat, "latestAt" | "peerId">): Chat[] {
    const blockedIds = JSON.stringify(this.relations.blockedBy(accountId));
    const { latestAt, peerId } = after ?? { latestAt: Number.MAX_SAFE_INTEGER, peerId: "" };
    const select = this.db.prepare(
      `SELECT peerId, latestAt FROM (
         SELECT peerId, latestAt FROM chats WHERE accountId = @accountId
         UNION ALL
         SELECT value, 0 FROM json_each(@blockedIds)
           WHERE value NOT IN (SELECT peerId FROM chats WHERE accountId = @accountId)
       )
       WHERE (latestAt, peerId) < (@latestAt, @peerId)
       ORDER BY latestAt DESC, peerId DESC LIMIT @limit`,
    );
    const chats = select.all({ accountId, blockedIds, latestAt, peerId, limit });
    return (chats as Omit<Chat, "conversationId">[]).map((chat) => ({
      ...chat,
      conversationId: conversationOf(accountId, chat.peerId),
    }));
  }

  latest(conversationId: string): DirectMessage | undefined {
    return this.history(conversationId, 1)[0];
  }

  /** The newest messages, or the last ones before `beforeSeq`. The oldest of them comes first. */
  history(
    conversationId: string,
    limit: number,
    beforeSeq = Number.MAX_SAFE_INTEGER,
  ): DirectMessage[] {
    // Takes the newest first so that LIMIT cuts off the old end, then turns them round. With the
    // numbers 1 to 9, a limit of 3 and a `beforeSeq` of 8 give 5, 6, 7.
    const select = this.db.prepare(
      `SELECT * FROM direct_messages WHERE conversationId = ? AND seq < ?
       ORDER BY seq DESC LIMIT ?`,
    );
    return (select.all(conversationId, beforeSeq, limit) as DirectMessage[]).toReversed();
  }

  countUnread(conversationId: string, readerId: string): number {
    const count = this.db.prepare(
      `SELECT count(*) FROM direct_messages
       WHERE conversationId = ? AND receiverId = ? AND readAt IS NULL`,
    );
    return count.pluck().get(conversationId, readerId) as number;
  }

  /**
   * Marks what this reader received up to and including `seq`; messages the reader sent stay as
   * they are. False means that nothing there was unread.
   */
  markRead(conversationId: string, readerId: string, seq: number): boolean {
    const mark = this.db.prepare(
      `UPDATE direct_messages SET readAt = ?
       WHERE conversationId = ? AND receiverId = ? AND readAt IS NULL AND seq <= ?`,
    );
    return mark.run(this.clock(), conversationId, readerId, seq).changes > 0;
  }

  /** Whether the person neither follows the other one nor has ever written to them. */
  isStranger(accountId: string, peerId: string): boolean {
    if (isOfficial(this.accounts.get(peerId)!)) return false;
    if (this.relations.isFollowing(accountId, peerId)) return false;
    const find = this.db.prepare("SELECT hasWritten FROM chats WHERE accountId = ? AND peerId = ?");
    // No row gives undefined, and a 0 means that only the peer has written; both make a stranger.
    // If a writes to b first, b's row for a holds 0 until b answers.
    return find.pluck().get(accountId, peerId) !== 1;
  }

  /**
   * The order of the checks decides which refusal is seen: with blocks on both sides, the sender
   * hears of their own.
   */
  private refuseUnreachable(senderId: string, receiverId: string): void {
    if (senderId === receiverId) throw new Refusal(400, "不能给自己发私信");
    const receiver = this.accounts.get(receiverId);
    if (!receiver) throw new Refusal(404, "该用户不存在");
    if (receiver.deletionAskedAt) throw new Refusal(403, "该账号已申请注销");
    if (this.relations.hasBlocked(senderId, receiverId))
      throw new Refusal(403, "你已将对方加入黑名单", "blocked");
    if (this.relations.hasBlocked(receiverId, senderId))
      throw new Refusal(403, "暂时无法给对方发私信", "blocked");
  }

  /**
   * `max` keeps `hasWritten` at 1 once it is set, even when the next message comes from the peer.
   * `Number` is needed because better-sqlite3 doesn't bind booleans.
   */
  private touch(accountId: string, peerId: string, latestAt: number, hasWritten: boolean): void {
    this.db
      .prepare(
        `INSERT INTO chats (accountId, peerId, latestAt, hasWritten) VALUES (?, ?, ?, ?)
         ON CONFLICT DO UPDATE
         SET latestAt = excluded.latestAt, hasWritten = max(hasWritten, excluded.hasWritten)`,
      )
      .run(accountId, peerId, latestAt, Number(hasWritten));
  }
}

/** Two people have one conversation, whoever begins it. */
function conversationOf(oneId: string, otherId: string): string {
  return [oneId, otherId].toSorted().join("_");
}

/**
 * Finds the other side of a conversation and proves that `accountId` takes part. For "a_b", a gets
 * "b"; c first finds "a", but "a_c" isn't "a_b", so c is refused with 404. The split needs ids
 * without underscores.
 */
export function peerIn(conversationId: string, accountId: string): string {
  const peerId = conversationId.split("_").find((id) => id !== accountId);
  if (!peerId || conversationOf(accountId, peerId) !== conversationId)
    throw new Refusal(404, "该会话不存在");
  return peerId;
}
