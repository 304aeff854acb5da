import { session } from "../../api/Session";
import { keptFaces } from "../../posts/card/keptFaces";
import { RECOMMENDED_TAG } from "../../posts/PostTag";
import { withoutReported } from "../../posts/reportedPosts";
import type { WaterfallItem } from "../../posts/WaterfallItem";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";

/** More than any screen shows before the server has answered. */
const MOST = 20;

const DATES = new Set<keyof WaterfallItem>(["publishedAt", "createdAt"]);

interface Kept {
  /** When the server gave those at the top. */
  readonly time: number;
  readonly items: readonly WaterfallItem[];
}

export const tagListName = (tagId: number) => `discover_feed_tag_v1_${tagId}`;
const FIRST_LIST = tagListName(RECOMMENDED_TAG.id);

/** What the phone keeps of a list for the signed-in person, to show it at once the next time. */
export function keptPosts(name: string) {
  const key = ownedKey(name, session.currentUser?.id);
  return {
    read(): Kept {
      const text = GStorage.localCache.get<string>(key);
      if (!text) return { time: 0, items: [] };
      const { time, items } = JSON.parse(text, reviveDates) as Kept;
      return { time, items: withoutReported(items) };
    },
    write({ time, items: posts }: Kept): void {
      const items = posts
        .slice(0, MOST)
        .map((item) => ({ ...item, highlightedComment: undefined }));
      // Without room on the disk the next visit begins empty.
      GStorage.localCache.put(key, JSON.stringify({ time, items })).catch(() => {});
      if (name === FIRST_LIST) keptFaces.write(items);
    },
  };
}

/** Drops all lists whose names begin so, of whomever they are. */
export function dropKeptPosts(beginning: string): void {
  const { localCache } = GStorage;
  const keys = localCache.keys().filter((key) => key.startsWith(beginning));
  localCache.deleteAll(keys).catch(() => {});
}

const reviveDates = (key: string, value: unknown) =>
  DATES.has(key as keyof WaterfallItem) ? new Date(value as string) : value;
