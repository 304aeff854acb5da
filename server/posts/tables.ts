/*
 * Holds the SQLite schema for posts and what belongs to them. `posts` keeps the short columns for
 * filtering and sorting, and `post_details` the rest as JSON under the same `position`. Tags,
 * deeds and details refer to a post by that integer, but comments by its text `id`. Where foreign
 * keys are switched on, deleting a post removes all of these rows; `post_words` has no such
 * reference, so its entry must be deleted separately. The composite primary keys let an account do
 * each kind of deed once per post, and like a comment once.
 */
import type { Store } from "../store";
import { IS_PUBLIC } from "./privatePosts";

/** A post's title, as long as honest ones are: combined signs can make others twenty times as long. */
export const TITLE = "substr(details ->> '$.title', 1, 200)";

/** Long texts of posts have tables of their own, so that SQLite can go through many posts quickly. */
const TABLES = `
  CREATE TABLE IF NOT EXISTS posts (
    position INTEGER PRIMARY KEY,
    id TEXT NOT NULL UNIQUE,
    authorId TEXT NOT NULL,
    contentType TEXT NOT NULL,
    scope INTEGER NOT NULL,
    review INTEGER NOT NULL,
    reviewAt INTEGER,
    adcode TEXT,
    isTemplate INTEGER NOT NULL,
    createdAt INTEGER NOT NULL,
    likes INTEGER NOT NULL,
    favorites INTEGER NOT NULL,
    shares INTEGER NOT NULL,
    comments INTEGER NOT NULL DEFAULT 0,
    views INTEGER NOT NULL,
    heat REAL NOT NULL DEFAULT 0,
    isStirred INTEGER NOT NULL DEFAULT 1
  );
  CREATE TABLE IF NOT EXISTS post_details (
    post INTEGER PRIMARY KEY REFERENCES posts ON DELETE CASCADE,
    details TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS post_titles ON post_details (post, ${TITLE});
  CREATE INDEX IF NOT EXISTS posts_newest
    ON posts (createdAt, position, scope, contentType, authorId) WHERE ${IS_PUBLIC};
  CREATE INDEX IF NOT EXISTS posts_hottest
    ON posts (heat, position, scope, contentType, authorId) WHERE ${IS_PUBLIC};
  CREATE INDEX IF NOT EXISTS posts_by_city
    ON posts (adcode, createdAt, position, scope, contentType, authorId) WHERE ${IS_PUBLIC};
  CREATE INDEX IF NOT EXISTS posts_by_author
    ON posts (authorId, createdAt, position, scope, contentType, review);
  CREATE INDEX IF NOT EXISTS templates ON posts (createdAt) WHERE isTemplate = 1;
  CREATE INDEX IF NOT EXISTS stirred_posts ON posts (position) WHERE isStirred = 1;
  CREATE INDEX IF NOT EXISTS posts_to_review ON posts (reviewAt) WHERE reviewAt IS NOT NULL;

  CREATE VIRTUAL TABLE IF NOT EXISTS post_words
    USING fts5 (title, description, content = '', contentless_delete = 1);

  CREATE TABLE IF NOT EXISTS tags (
    id INTEGER PRIMARY KEY,
    name TEXT NOT NULL UNIQUE,
    isOffered INTEGER NOT NULL
  );
  CREATE TABLE IF NOT EXISTS post_tags (
    tagId INTEGER NOT NULL REFERENCES tags,
    post INTEGER NOT NULL REFERENCES posts ON DELETE CASCADE,
    PRIMARY KEY (tagId, post)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS tags_by_post ON post_tags (post);

  CREATE TABLE IF NOT EXISTS deeds (
    accountId TEXT NOT NULL,
    kind TEXT NOT NULL,
    post INTEGER NOT NULL REFERENCES posts ON DELETE CASCADE,
    at INTEGER NOT NULL,
    PRIMARY KEY (accountId, kind, post)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS deeds_by_post ON deeds (post);

  CREATE TABLE IF NOT EXISTS comments (
    position INTEGER PRIMARY KEY,
    id TEXT NOT NULL UNIQUE,
    postId TEXT NOT NULL REFERENCES posts (id) ON DELETE CASCADE,
    rootId TEXT,
    authorId TEXT NOT NULL,
    content TEXT NOT NULL,
    toCommentId TEXT,
    toUserId TEXT,
    region TEXT NOT NULL,
    createdAt INTEGER NOT NULL,
    isDeleted INTEGER NOT NULL DEFAULT 0,
    likeCount INTEGER NOT NULL
  );
  CREATE INDEX IF NOT EXISTS comments_by_post ON comments (postId, rootId, createdAt);
  CREATE INDEX IF NOT EXISTS comments_by_author ON comments (authorId, createdAt);

  CREATE TABLE IF NOT EXISTS comment_likes (
    comment INTEGER NOT NULL REFERENCES comments ON DELETE CASCADE,
    accountId TEXT NOT NULL,
    PRIMARY KEY (comment, accountId)
  ) WITHOUT ROWID;
`;

/**
 * Has to run before any statement that uses these tables is prepared, which is why it hands back
 * the connection. Calling it again is harmless to the data, as each statement has IF NOT EXISTS.
 * For the same reason, a column added to `TABLES` doesn't reach a table that already exists.
 */
export function openPostTables({ db }: Store) {
  // `post_words` is contentless: it can be searched, but reading its columns gives null, so texts
  // must come from `post_details`. SQLite uses `post_titles` for the title only where a query has
  // the same expression, so queries should be built with `TITLE`.
  db.exec(TABLES);
  return db;
}
