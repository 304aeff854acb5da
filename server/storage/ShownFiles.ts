import type { Statement } from "better-sqlite3";
import type { Store } from "../store";
import { filesIn, type ObjectStorage, urlOf } from "./ObjectStorage";

/** The documents that may show files, with the field that names their owner. */
const OWNED = {
  accounts: "id",
  assets: "accountId",
  market_scripts: "ownerId",
  projects: "user_id",
} as const;

/** Other such documents, with the field that names the one to which they belong. */
const PARTS = {
  former_market_texts: ["scriptId", "market_scripts"],
  characters: ["project_id", "projects"],
  episodes: ["project_id", "projects"],
  scenes: ["project_id", "projects"],
} as const;

/** SQLite seeks up to this many files by their names, as it goes through all texts for each of them. */
const FEW = 10;

/**
 * Hides a file once its owner has deleted all that showed it, as others may know its address. Files that never
 * were in anything stay, since a draft on a phone may name them.
 */
export class ShownFiles {
  /** The texts in which a person may show files, if they contain one of the `marks`. */
  private readonly texts: Statement;

  constructor(
    store: Store,
    private readonly storage: ObjectStorage,
  ) {
    const owned = (name: keyof typeof OWNED) => `${store.index(name, OWNED[name])} = @ownerId`;
    const texts = [
      "SELECT details AS text FROM posts JOIN post_details ON post = position WHERE authorId = @ownerId",
      "SELECT content FROM direct_messages WHERE senderId = @ownerId AND type = 'image'",
      ...(Object.keys(OWNED) as (keyof typeof OWNED)[]).map((name) => `SELECT body ${owned(name)}`),
      // Takes the id from `body`: with the column `id`, which has another type, SQLite would read all parts.
      ...Object.entries(PARTS).map(
        ([name, [field, whole]]) =>
          `SELECT body ${store.index(name, field)} IN (SELECT body ->> 'id' ${owned(whole)})`,
      ),
    ];
    const marked = `SELECT text FROM (${texts.join(" UNION ALL ")})
      WHERE EXISTS (SELECT 1 FROM json_each(@marks) WHERE instr(text, value))`;
    this.texts = store.db.prepare(marked).pluck();
    store.watch(Object.keys({ ...OWNED, ...PARTS }), (before, now) => this.follow(before, now));
  }

  /**
   * Hides the files that only `before` showed, and brings back hidden ones that `now` shows. Both are lists of
   * documents and posts in JSON.
   */
  follow(before: readonly string[], now: readonly string[]): void {
    const present = shownIn(now);
    const dropped = [...shownIn(before)].filter((file) => !present.has(file));
    const changed = [...dropped, ...[...present].filter((file) => this.storage.isHidden(file))];
    if (changed.length === 0) return;
    for (const ownerId of new Set([...before, ...now].flatMap(ownerIn))) {
      const own = changed.filter((file) => this.storage.ownerOf(file) === ownerId);
      if (own.length === 0) continue;
      const marks = JSON.stringify(own.length > FEW ? [urlOf("")] : own);
      const shown = shownIn(this.texts.all({ ownerId, marks }) as string[]);
      for (const file of own)
        if (shown.has(file)) this.storage.show(file);
        else this.storage.hide(file);
    }
  }
}

/** Removed assets are kept for the tasks that made them, and show nothing any more. */
const shownIn = (texts: readonly string[]) =>
  new Set(texts.flatMap((text) => (text.includes('"isRemoved":true') ? [] : [...filesIn(text)])));

/** Parts name no owner, as whatever changes them also changes the script or offer to which they belong. */
function ownerIn(json: string): string[] {
  const { authorId, accountId, ownerId, user_id, project_id, scriptId, id } = JSON.parse(json);
  return project_id || scriptId ? [] : [authorId ?? accountId ?? ownerId ?? user_id ?? id];
}
