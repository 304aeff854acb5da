/*
 * Stores comments and their likes in SQLite and reads them back page by page. A deleted comment
 * keeps its row without its text, so that a thread with visible replies still has its beginning.
 * The likes of a comment and the comments of a post are also kept as stored counters, which change
 * in the same transaction as the rows they count. Hidden people are passed to the queries as a
 * JSON list of ids.
 */
import type Database from "better-sqlite3";
import { randomUUID } from "node:crypto";
import type { AskedPage } from "../pageOf";
import type { Store } from "../store";
import type { Comment, NewComment } from "./Comment";
import type { Post } from "./Post";
import { openPostTables } from "./tables";

type Row = Omit<Comment, "isDeleted"> & { isDeleted: number };

interface Thread {
  readonly postId: string;
  /** Without a `rootId`, the comments that aren't replies are wanted. */
  readonly rootId?: string | undefined;
  readonly hiddenIds: readonly string[];
}

const IS_HIDDEN = "IN (SELECT value FROM json_each(@hiddenIds))";
const REPLIES = `SELECT count(*) FROM comments AS reply WHERE reply.postId = comments.postId
  AND reply.rootId = comments.id AND NOT reply.isDeleted AND reply.authorId NOT ${IS_HIDDEN}`;
const IS_SHOWN = `postId = @postId AND rootId IS @rootId AND authorId NOT ${IS_HIDDEN}
  AND (NOT isDeleted OR (${REPLIES}) > 0)`;

export class Comments {
  private readonly db: Database.Database;

  constructor(
    store: Store,
    private readonly clock: () => number,
  ) {
    this.db = openPostTables(store);
  }

  addAll(comments: readonly NewComment[]): Comment[] {
    const insert = this.db.prepare(
      `INSERT INTO comments
         (id, postId, rootId, authorId, content, toCommentId, toUserId, region, createdAt,
          isDeleted, likeCount)
       VALUES (@id, @postId, @rootId, @authorId, @content, @toCommentId, @toUserId, @region,
         @createdAt, @isDeleted, @likeCount)`,
    );
    return this.db.transaction(() =>
      comments.map((given) => {
        // Given values replace the defaults above them, but `isDeleted` comes last, so a new
        // comment can't begin as deleted.
        const comment = {
          id: randomUUID(),
          region: "",
          createdAt: this.clock(),
          likeCount: 0,
          ...given,
          isDeleted: false,
        };
        // Each named parameter of the statement must be present, and better-sqlite3 can't bind
        // booleans. So missing ids become null and the flag becomes 0 or 1.
        const { rootId = null, toCommentId = null, toUserId = null, isDeleted, ...rest } = comment;
        insert.run({ ...rest, rootId, toCommentId, toUserId, isDeleted: Number(isDeleted) });
        this.count(comment, 1);
        return comment;
      }),
    )();
  }

  get(id: string): Comment | undefined {
    const row = this.db.prepare("SELECT * FROM comments WHERE id = ?").get(id);
    return row === undefined ? undefined : commentIn(row as Row);
  }

  /** One page of comments: the newest threads first, but replies in the order in which they were written. */
  page(thread: Thread, { page, size }: AskedPage): { comments: Comment[]; total: number } {
    const { postId, rootId = null, hiddenIds } = thread;
    const values = { postId, rootId, hiddenIds: JSON.stringify(hiddenIds) };
    const direction = rootId === null ? "DESC" : "ASC";
    const select = this.db.prepare(
      `SELECT * FROM comments WHERE ${IS_SHOWN}
       ORDER BY createdAt ${direction}, position ${direction} LIMIT @size OFFSET @skipped`,
    );
    const count = this.db.prepare(`SELECT count(*) FROM comments WHERE ${IS_SHOWN}`).pluck();
    // Pages begin at 1: page 3 with a size of 20 skips 40 rows.
    const rows = select.all({ ...values, size, skipped: (page - 1) * size }) as Row[];
    return { comments: rows.map(commentIn), total: count.get(values) as number };
  }

  countReplies({ id }: Comment, hiddenIds: readonly string[]): number {
    const count = this.db.prepare(`SELECT (${REPLIES}) FROM comments WHERE id = @id`).pluck();
    return count.get({ id, hiddenIds: JSON.stringify(hiddenIds) }) as number;
  }

  /** How many comments and replies a post has, without hidden people's and the threads they began. */
  countUnder({ id, counts }: Post, hiddenIds: readonly string[]): number {
    // The stored counter covers all people, so it is right only when nobody is hidden.
    if (hiddenIds.length === 0) return counts.comments;
    // The left join keeps comments that have no root. `ifnull` gives them a value to compare, as
    // NULL NOT IN a filled list is NULL and would drop them.
    const count = this.db.prepare(
      `SELECT count(*) FROM comments LEFT JOIN comments AS root ON root.id = comments.rootId
       WHERE comments.postId = @id AND NOT comments.isDeleted
         AND comments.authorId NOT ${IS_HIDDEN} AND ifnull(root.authorId, '') NOT ${IS_HIDDEN}`,
    );
    return count.pluck().get({ id, hiddenIds: JSON.stringify(hiddenIds) }) as number;
  }

  /**
   * Covers replies as well as the comments that begin threads.
   */
  writtenBy(authorId: string, { page, size }: AskedPage): { comments: Comment[]; total: number } {
    const isMeant = "authorId = ? AND NOT isDeleted";
    const select = this.db.prepare(
      `SELECT * FROM comments WHERE ${isMeant}
       ORDER BY createdAt DESC, position DESC LIMIT ? OFFSET ?`,
    );
    const count = this.db.prepare(`SELECT count(*) FROM comments WHERE ${isMeant}`).pluck();
    const rows = select.all(authorId, size, (page - 1) * size) as Row[];
    return { comments: rows.map(commentIn), total: count.get(authorId) as number };
  }

  /** Replies don't count. */
  mostLiked(postId: string, hiddenIds: readonly string[]): Comment | undefined {
    // Among equally liked comments, the one with the lowest position wins.
    const select = this.db.prepare(
      `SELECT * FROM comments WHERE ${IS_SHOWN} AND likeCount > 0 AND NOT isDeleted
       ORDER BY likeCount DESC, position LIMIT 1`,
    );
    const row = select.get({ postId, rootId: null, hiddenIds: JSON.stringify(hiddenIds) });
    return row === undefined ? undefined : commentIn(row as Row);
  }

  /** The comment's replies stay. */
  remove(comment: Comment): void {
    this.db.transaction(() => {
      const mark = "UPDATE comments SET isDeleted = 1, content = '' WHERE id = ? AND NOT isDeleted";
      // A second removal changes no row, so the post's counter falls only once.
      if (this.db.prepare(mark).run(comment.id).changes > 0) this.count(comment, -1);
    })();
  }

  isLiked(accountId: string, commentId: string): boolean {
    const find = this.db.prepare(
      `SELECT 1 FROM comment_likes WHERE accountId = ?
       AND comment = (SELECT position FROM comments WHERE id = ?)`,
    );
    return find.get(accountId, commentId) !== undefined;
  }

  toggleLike(accountId: string, commentId: string): boolean {
    return this.db.transaction(() => {
      // Read before the change, since it decides both the statement to run and the direction of
      // the counter.
      const isLiked = !this.isLiked(accountId, commentId);
      const change = isLiked
        ? "INSERT INTO comment_likes (accountId, comment) SELECT ?, position FROM comments WHERE id = ?"
        : `DELETE FROM comment_likes WHERE accountId = ?
           AND comment = (SELECT position FROM comments WHERE id = ?)`;
      this.db.prepare(change).run(accountId, commentId);
      this.db
        .prepare("UPDATE comments SET likeCount = likeCount + ? WHERE id = ?")
        .run(isLiked ? 1 : -1, commentId);
      return isLiked;
    })();
  }

  /**
   * `isStirred` marks the post for the next update of its heat in `Posts`. Without it, the new
   * count would not move the post in the hot order. Call this inside the transaction that changes
   * the comment.
   */
  private count({ postId }: Comment, change: 1 | -1): void {
    this.db
      .prepare("UPDATE posts SET comments = comments + ?, isStirred = 1 WHERE id = ?")
      .run(change, postId);
  }
}

/**
 * Undoes the storage forms: 0 or 1 becomes a boolean, and NULL becomes undefined.
 */
function commentIn({ isDeleted, ...row }: Row): Comment {
  return {
    ...row,
    isDeleted: isDeleted === 1,
    rootId: row.rootId ?? undefined,
    toCommentId: row.toCommentId ?? undefined,
    toUserId: row.toUserId ?? undefined,
  };
}
