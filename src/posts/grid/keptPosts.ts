import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { keptCards } from "../card/keptCards";
import { RECOMMENDED_TAG } from "../PostTag";
import { withoutReported } from "../reportedPosts";
import type { Post } from "../Post";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";

/** Enough posts to fill the screen until the server has answered. */
const MOST = 20;

const DATES = new Set<keyof Post>(["publishedAt"]);

interface Kept {
  readonly time: number;
  readonly posts: readonly Post[];
}

export interface KeptPosts {
  read(): Kept;
  write(kept: Kept): void;
}

export const NOTHING_KEPT: KeptPosts = { read: () => ({ time: 0, posts: [] }), write: () => {} };

export const tagListName = (tagId: number) => `discover_feed_tag_v1_${tagId}`;
const FIRST_LIST = tagListName(RECOMMENDED_TAG.id);

export function keptPosts(name: string): KeptPosts {
  const key = ownedKey(name, session.currentUser?.id);
  return {
    read(): Kept {
      const text = GStorage.localCache.get<string>(key);
      if (!text) return { time: 0, posts: [] };
      // An older version of the app may have stored something else here.
      const { time, posts = [] } = JSON.parse(text, reviveDates) as Partial<Kept>;
      return { time: time ?? 0, posts: withoutReported(posts) };
    },
    write({ time, posts }: Kept): void {
      const kept = posts.slice(0, MOST).map((item) => ({ ...item, highlightedComment: undefined }));
      // If the disk is full, the app starts next time with older posts, or with none.
      bestEffort(GStorage.localCache.put(key, JSON.stringify({ time, posts: kept })));
      if (name === FIRST_LIST) keptCards.write(kept);
    },
  };
}

/** Deletes the kept posts of all lists whose names start with `beginning`, for every person. */
export function dropKeptPosts(beginning: string): void {
  const { localCache } = GStorage;
  const keys = localCache.keys().filter((key) => key.startsWith(beginning));
  bestEffort(localCache.deleteAll(keys));
}

const reviveDates = (key: string, value: unknown) =>
  DATES.has(key as keyof Post) ? new Date(value as string) : value;
