/*
 * Records what accounts did to posts and keeps the posts' counters in step. A deed and its counter
 * change in one transaction, and a repeated deed isn't counted again.
 */
import type Database from "better-sqlite3";
import type { Store } from "../store";
import { openPostTables } from "./tables";

export type DeedKind = "LIKE" | "FAVORITE" | "SHARE" | "VIEW" | "REPORT";

/**
 * A report has no counter here, so it is recorded without changing the post's row.
 */
const COUNTED_AS: Partial<Record<DeedKind, string>> = {
  LIKE: "likes",
  FAVORITE: "favorites",
  SHARE: "shares",
  VIEW: "views",
};

export class LikesAndViews {
  private readonly db: Database.Database;

  constructor(
    store: Store,
    private readonly clock: () => number,
  ) {
    this.db = openPostTables(store);
  }

  of(accountId: string, postId: string): Set<DeedKind> {
    const select = this.db.prepare(
      `SELECT kind FROM deeds WHERE accountId = ? AND post = (SELECT position FROM posts WHERE id = ?)`,
    );
    return new Set(select.pluck().all(accountId, postId) as DeedKind[]);
  }

  /** If a deed is repeated, only its time is updated. */
  add(accountId: string, kind: DeedKind, postId: string, at = this.clock()): void {
    this.db.transaction(() => {
      // Must be read before the row is written, because afterwards the deed would look old and
      // never be counted.
      const isNew = !this.of(accountId, postId).has(kind);
      const put = this.db.prepare(
        `INSERT OR REPLACE INTO deeds (accountId, kind, post, at)
         SELECT ?, ?, position, ? FROM posts WHERE id = ?`,
      );
      put.run(accountId, kind, at, postId);
      if (isNew) this.count(kind, postId, 1);
    })();
  }

  /** Gives `true` for a new like, for example, and `false` for one that is taken back. */
  toggle(accountId: string, kind: DeedKind, postId: string): boolean {
    return this.db.transaction(() => {
      const remove = this.db.prepare(
        `DELETE FROM deeds WHERE accountId = ? AND kind = ?
         AND post = (SELECT position FROM posts WHERE id = ?)`,
      );
      // The deletion itself tells whether the deed existed. One removed row lowers the counter and
      // gives `false`; none leads to `add`, whose transaction nests in this one, and gives `true`.
      const wasDone = remove.run(accountId, kind, postId).changes > 0;
      if (wasDone) this.count(kind, postId, -1);
      else this.add(accountId, kind, postId);
      return !wasDone;
    })();
  }

  private count(kind: DeedKind, postId: string, change: 1 | -1): void {
    // A column name can't be a bound parameter, so it comes from the fixed table above.
    const column = COUNTED_AS[kind];
    if (!column) return;
    this.db
      .prepare(`UPDATE posts SET ${column} = ${column} + ?, isStirred = 1 WHERE id = ?`)
      .run(change, postId);
  }
}
