/*
 * Keeps posts in SQLite and answers feeds, searches and counts from them. The values that queries
 * filter or sort by have columns of their own; the rest of a post is one JSON text, and its words
 * and tags stand in further tables that refer to its `position`. Callers describe what they want
 * as filters, which become one WHERE clause with bound values, shared by lists, counts and
 * searches. The hot order reads a stored heat, which has to be refreshed before sorting by it.
 */
import type Database from "better-sqlite3";
import { randomUUID } from "node:crypto";
import type { AskedPage } from "../pageOf";
import type { Relations } from "../people/Relations";
import type { Store } from "../store";
import type { DeedKind } from "./LikesAndViews";
import {
  type ContentType,
  type NewPost,
  type Post,
  type PostCounts,
  REVIEW,
  type Review,
  SCOPE,
  type Scope,
  type Tag,
} from "./Post";
import { IS_PUBLIC } from "./privatePosts";
import { openPostTables, TITLE } from "./tables";
import { queryFor, spaced, withoutAddresses } from "./words";

/** A post must pass all filters that are given. */
export interface Wanted {
  readonly visitorId: string | undefined;
  /** The visitor's own posts, also those that nobody else sees. */
  readonly isOwn?: true;
  /**
   * An empty list matches no post. The "given" sorting reads its order from this list, so it needs
   * one.
   */
  readonly ids?: readonly string[];
  /**
   * An empty list excludes nothing.
   */
  readonly exceptIds?: readonly string[];
  readonly scopes?: readonly Scope[];
  readonly contentTypes?: readonly ContentType[];
  readonly authorIds?: readonly string[];
  readonly reviews?: readonly Review[];
  readonly tagId?: number | undefined;
  /** The code of a city, or of a whole province. */
  readonly adcode?: string;
  readonly isTemplate?: true;
  readonly videoUrl?: string;
  /**
   * Also needed by the "latestDeed" sorting, which looks up the time of this deed.
   */
  readonly doneBy?: readonly [accountId: string, deed: DeedKind];
  /** The id of a post. Only posts that are less hot are wanted. */
  readonly after?: string;
}

/**
 * One word of a search, with the people whose posts count as a match for it.
 */
export interface Clue {
  readonly word: string;
  readonly authorIds: readonly string[];
}

/** "given" is the order of the wanted `ids`. */
export type Sorting = "hot" | "newest" | "mostViewed" | "latestDeed" | "given";
export type TitledPost = Pick<Post, "id" | "title">;
type Row = Record<string, unknown> & PostCounts;

/** The hot order is updated at most this often. */
const HEAT_HOLDS_MS = 5 * 60_000;
/** A post that is this much older needs about ten times the reactions for the same heat. */
const HEAT_FADES_MS = 48 * 60 * 60_000;
/**
 * A favorite or a comment weighs as much as two likes, and twenty views as much as one. A post
 * with 9 likes has log10(10) = 1, which equals the lead of a post 48 hours newer without
 * reactions. The decimal points keep SQLite from dividing whole numbers, which would cut off the
 * fraction.
 */
const HEAT = `log10(1 + likes + 2 * favorites + 2 * comments + views / 20.0)
  + createdAt / ${HEAT_FADES_MS}.0`;

/** Random posts are chosen from this many of the hottest. */
const MIXED = 300;

/** The most posts that a search finds. */
const MOST_RANKED = 2000;
/** Finds words in titles, tags, texts and authors' names. `worth` says how much each of these counts. */
const FOUND = `
  SELECT post_words.rowid AS post, clue.key AS clue, 4 AS worth FROM json_each(@clues) AS clue
    CROSS JOIN post_words WHERE post_words MATCH 'title : ' || (clue.value ->> 'query')
  UNION ALL SELECT post, clue.key, 2 FROM json_each(@clues) AS clue
    CROSS JOIN tags ON instr(lower(name), clue.value ->> 'word') JOIN post_tags ON tagId = tags.id
  UNION ALL SELECT post_words.rowid, clue.key, 1 FROM json_each(@clues) AS clue
    CROSS JOIN post_words WHERE post_words MATCH 'description : ' || (clue.value ->> 'query')
  UNION ALL SELECT position, clue.key, 1 FROM json_each(@clues) AS clue
    CROSS JOIN json_each(clue.value, '$.authorIds') AS author JOIN posts ON authorId = author.value`;

/**
 * A bound parameter can't hold an array, so lists arrive as JSON text and are unpacked in the
 * query.
 */
const IN = (name: string) => `IN (SELECT value FROM json_each(@${name}))`;
const DEED = "accountId = @doneBy ->> 0 AND kind = @doneBy ->> 1";

const IS_OWN = "authorId = @visitorId";
/** Public posts, without those that the visitor has reported or that a block hides. */
const IS_SHOWN = `${IS_PUBLIC} AND authorId NOT ${IN("hiddenIds")} AND position NOT IN
  (SELECT post FROM deeds WHERE accountId = @visitorId AND kind = 'REPORT')`;

/**
 * Its type demands a condition for each filter in `Wanted`, so a new filter can't be forgotten
 * here. For `adcode`, "440000" covers "440000" to "449999", while "440300" covers only itself. If
 * the post in `after` doesn't exist, its heat is NULL and no post passes.
 */
const CONDITIONS: Record<Exclude<keyof Wanted, "visitorId" | "isOwn">, string> = {
  ids: `id ${IN("ids")}`,
  exceptIds: `id NOT ${IN("exceptIds")}`,
  scopes: `scope ${IN("scopes")}`,
  contentTypes: `contentType ${IN("contentTypes")}`,
  authorIds: `authorId ${IN("authorIds")}`,
  reviews: `review ${IN("reviews")}`,
  tagId: "position IN (SELECT post FROM post_tags WHERE tagId = @tagId)",
  adcode: `adcode BETWEEN @adcode
    AND iif(@adcode LIKE '%0000', substr(@adcode, 1, 2) || '9999', @adcode)`,
  isTemplate: "isTemplate = 1",
  videoUrl: `contentType = 'VIDEO' AND
    (SELECT details ->> '$.mediaUrls[0]' FROM post_details WHERE post = position) = @videoUrl`,
  doneBy: `position IN (SELECT post FROM deeds WHERE ${DEED})`,
  after: "heat < (SELECT heat FROM posts WHERE id = @after)",
};

/**
 * `position` settles ties, so that posts with equal values keep one order from page to page. In
 * `given`, the key is the index of the id in the JSON list.
 */
const SORTINGS: Record<Sorting, string> = {
  hot: "heat DESC, position DESC",
  newest: "createdAt DESC, position DESC",
  mostViewed: "views DESC, position DESC",
  latestDeed: `(SELECT at FROM deeds WHERE ${DEED} AND post = position) DESC, position DESC`,
  given: "(SELECT key FROM json_each(@ids) WHERE value = posts.id)",
};

export class Posts {
  private readonly db: Database.Database;
  /**
   * Lets the first call of `warm` through, whatever the clock says.
   */
  private warmedAt = -Infinity;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly relations: Relations,
  ) {
    this.db = openPostTables(store);
  }

  /** The posts' tags must exist already. */
  addAll(posts: readonly NewPost[]): Post[] {
    const insert = this.db.prepare(
      `INSERT INTO posts (id, authorId, contentType, scope, review, reviewAt, adcode, isTemplate,
         createdAt, likes, favorites, shares, views)
       VALUES (@id, @authorId, @contentType, @scope, @review, @reviewAt, @adcode, @isTemplate,
         @createdAt, @likes, @favorites, @shares, @views)`,
    );
    const addDetails = this.db.prepare("INSERT INTO post_details (post, details) VALUES (?, ?)");
    const addWords = this.db.prepare(
      "INSERT INTO post_words (rowid, title, description) VALUES (?, ?, ?)",
    );
    const addTag = this.db.prepare("INSERT OR IGNORE INTO post_tags (post, tagId) VALUES (?, ?)");

    // If one post fails, none of the batch is stored.
    return this.db.transaction(() =>
      posts.map(({ reviewAt = null, ...given }) => {
        const post = this.complete(given);
        const { id, authorId, contentType, scope, review, createdAt, counts, ...rest } = post;
        // What remains in `details` is stored as JSON, and no column holds it. A field that a
        // query should filter by needs a column or a JSON lookup.
        const { adcode = null, isTemplate = false, ...details } = rest;
        const columns = { id, authorId, contentType, scope, review, createdAt, adcode, ...counts };
        // The new row's number links the details, words and tags to the post.
        const { lastInsertRowid: position } = insert.run({
          ...columns,
          reviewAt,
          isTemplate: Number(isTemplate),
        });
        addDetails.run(position, JSON.stringify(details));
        addWords.run(position, spaced(post.title), spaced(withoutAddresses(post.description)));
        for (const tagId of post.tagIds) addTag.run(position, tagId);
        return post;
      }),
    )();
  }

  get(id: string): Post | undefined {
    return this.read(this.db.prepare("SELECT * FROM posts WHERE id = ?").all(id))[0];
  }

  remove(id: string): void {
    this.db.transaction(() => {
      const find = this.db.prepare("SELECT position FROM posts WHERE id = ?").pluck();
      const position = find.get(id);
      // The words are in a full-text table, which no foreign key can clear, so their row is
      // deleted here. The position has to be looked up before the post is gone.
      this.db.prepare("DELETE FROM post_words WHERE rowid = ?").run(position);
      this.db.prepare("DELETE FROM posts WHERE position = ?").run(position);
    })();
  }

  /** The waiting posts whose time of review is over. */
  reviewed(): Post[] {
    // A comparison with NULL isn't true, so posts without a time of review stay out.
    const select = this.db.prepare("SELECT * FROM posts WHERE reviewAt <= ?");
    return this.read(select.all(this.clock()));
  }

  setReview(id: string, review: Review): void {
    // Clearing `reviewAt` keeps `reviewed` from returning the post again.
    this.db.prepare("UPDATE posts SET review = ?, reviewAt = NULL WHERE id = ?").run(review, id);
  }

  find(
    wanted: Wanted,
    sorting: Sorting,
    { page, size }: AskedPage,
  ): { posts: Post[]; total: number } {
    // The other sortings don't read the heat.
    if (sorting === "hot") this.warm();
    const { where, values } = this.conditionsOf(wanted);
    const select = this.db.prepare(
      `SELECT * FROM posts WHERE ${where} ORDER BY ${SORTINGS[sorting]} LIMIT @size OFFSET @skipped`,
    );
    const posts = this.read(select.all({ ...values, size, skipped: (page - 1) * size }));
    // Counts all matching posts, not just those on this page.
    return { posts, total: this.count(wanted) };
  }

  count(wanted: Wanted): number {
    const { where, values } = this.conditionsOf(wanted);
    const count = this.db.prepare(`SELECT count(*) FROM posts WHERE ${where}`).pluck();
    return count.get(values) as number;
  }

  /** The newest posts, without the texts that would take long to read. */
  titles(wanted: Wanted, size: number): TitledPost[] {
    const { where, values } = this.conditionsOf(wanted);
    // With INDEXED BY, SQLite refuses the statement if it can't use that index. `TITLE` and the
    // index `post_titles` must therefore go on fitting each other.
    const select = this.db.prepare(
      `SELECT id, (SELECT ${TITLE} FROM post_details INDEXED BY post_titles
         WHERE post = position) AS title
       FROM posts WHERE ${where} ORDER BY ${SORTINGS.newest} LIMIT @size`,
    );
    return select.all({ ...values, size }) as TitledPost[];
  }

  /** The ids of the posts in which all words are found. */
  ranked(wanted: Wanted, clues: readonly Clue[]): string[] {
    const { where, values } = this.conditionsOf(wanted);
    // Only the best place counts for each word, and the sums decide the order. If one word is in
    // the title (4) and the description (1), and another in a tag (2), the post gets 4 + 2 = 6.
    // HAVING drops posts that miss a word: one match out of two gives a count of 1, not 2. Without
    // clues, nothing is found.
    const select = this.db.prepare(
      `WITH ranked AS (
         SELECT post, sum(worth) AS worth FROM (
           SELECT post, clue, max(worth) AS worth FROM (${FOUND}) GROUP BY post, clue)
         GROUP BY post HAVING count(*) = json_array_length(@clues))
       SELECT id FROM ranked JOIN posts ON position = post WHERE ${where}
       ORDER BY worth DESC, ${SORTINGS.mostViewed} LIMIT ${MOST_RANKED}`,
    );
    // The SQL reads `word`, `query` and `authorIds` from this JSON by name.
    const queries = clues.map((clue) => ({ ...clue, query: queryFor(clue.word) }));
    return select.pluck().all({ ...values, clues: JSON.stringify(queries) }) as string[];
  }

  /**
   * The filters apply before the hottest are chosen, so excluded posts don't use up places. The
   * choice among these is random, so two equal calls may give different posts.
   */
  mixture(wanted: Wanted, size: number): Post[] {
    this.warm();
    const { where, values } = this.conditionsOf(wanted);
    const select = this.db.prepare(
      `SELECT * FROM posts WHERE position IN
         (SELECT position FROM posts WHERE ${where} ORDER BY ${SORTINGS.hot} LIMIT ${MIXED})
       ORDER BY random() LIMIT @size`,
    );
    return this.read(select.all({ ...values, size }));
  }

  totalsOf(authorId: string): { posts: number; likes: number } {
    // The sum over no rows is NULL, so an author without public posts needs `ifnull` to get 0
    // likes.
    const select = this.db.prepare(
      `SELECT count(*) AS posts, ifnull(sum(likes), 0) AS likes FROM posts
       WHERE authorId = ? AND ${IS_PUBLIC}`,
    );
    return select.get(authorId) as { posts: number; likes: number };
  }

  addTags(tags: readonly Tag[]): void {
    const insert = this.db.prepare("INSERT INTO tags (id, name, isOffered) VALUES (?, ?, ?)");
    this.db.transaction(() => {
      for (const { id, name, isOffered } of tags) insert.run(id, name, Number(isOffered));
    })();
  }

  tags(): Tag[] {
    const rows = this.db.prepare("SELECT * FROM tags ORDER BY id").all() as Tag[];
    return rows.map((tag) => ({ ...tag, isOffered: Boolean(tag.isOffered) }));
  }

  /** Missing tags are created, but not offered on the home page. */
  tagsNamed(names: readonly string[]): number[] {
    const insert = this.db.prepare("INSERT OR IGNORE INTO tags (name, isOffered) VALUES (?, 0)");
    const find = this.db.prepare("SELECT id FROM tags WHERE name = ?").pluck();
    // An existing name makes the insertion do nothing, so the lookup gives the id in both cases.
    // The ids keep the order of the names.
    return names.map((name) => {
      insert.run(name);
      return find.get(name) as number;
    });
  }

  /**
   * Given values replace the defaults, except that comments start at 0, because `Comments` raises
   * that counter with each one it adds.
   */
  private complete({ counts, ...post }: Omit<NewPost, "reviewAt">): Post {
    return {
      id: randomUUID(),
      scope: SCOPE.both,
      review: REVIEW.approved,
      description: "",
      coverUrl: "",
      mediaUrls: [],
      tagIds: [],
      region: "",
      createdAt: this.clock(),
      ...post,
      counts: { likes: 0, favorites: 0, shares: 0, views: 0, ...counts, comments: 0 },
    };
  }

  /**
   * Needs whole rows, since it finds the details by `position` and gathers the counters into
   * `counts`. The order of the rows is kept.
   */
  private read(rows: unknown[]): Post[] {
    const details = this.db.prepare("SELECT details FROM post_details WHERE post = ?").pluck();
    return (rows as Row[]).map(({ likes, favorites, shares, comments, views, ...row }) => ({
      ...row,
      ...JSON.parse(details.get(row.position) as string),
      adcode: row.adcode ?? undefined,
      isTemplate: row.isTemplate === 1,
      counts: { likes, favorites, shares, comments, views },
    }));
  }

  private warm(): void {
    if (this.clock() - this.warmedAt < HEAT_HOLDS_MS) return;
    this.warmedAt = this.clock();
    // Heat depends on the counters and the time of publishing, not on the present time. A post
    // that nobody has stirred therefore keeps its value, and only marked rows need the
    // calculation.
    const update = `UPDATE posts SET heat = ${HEAT}, isStirred = 0 WHERE isStirred = 1`;
    this.store.ifRoom(() => this.db.prepare(update).run());
  }

  /**
   * `isOwn` replaces the whole test for public posts, so private and reported ones pass too. The
   * other filters still apply. The SQL is put together from fixed texts, while the callers' values
   * are bound.
   */
  private conditionsOf({ visitorId = "", isOwn, ...others }: Wanted) {
    // A filter set to undefined counts as not given. Otherwise `tagId: undefined` would add a
    // condition that no post meets.
    const given = Object.entries(others).filter(([, value]) => value !== undefined);
    const conditions = given.map(([name]) => CONDITIONS[name as keyof typeof others]);
    const hiddenIds = visitorId ? [...this.relations.hiddenFrom(visitorId)] : [];
    const values = Object.entries({ visitorId, hiddenIds, ...Object.fromEntries(given) });
    return {
      where: [isOwn ? IS_OWN : IS_SHOWN, ...conditions].join(" AND "),
      values: Object.fromEntries(
        values.map(([name, value]) => [
          name,
          typeof value === "object" ? JSON.stringify(value) : value,
        ]),
      ),
    };
  }
}
