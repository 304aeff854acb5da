import { session } from "../../api/Session";
import { withoutReported } from "../../posts/reportedPosts";
import type { WaterfallItem } from "../../posts/WaterfallItem";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";

/** More than any screen shows before the server has answered. */
const MOST = 20;

const DATES = new Set<keyof WaterfallItem>(["publishedAt", "createdAt"]);

/** What the phone keeps of a list for the signed-in person, to show it at once the next time. */
export function keptPosts(name: string) {
  const key = ownedKey(name, session.currentUser?.id);
  return {
    read(): WaterfallItem[] {
      const text = GStorage.localCache.get<string>(key);
      return text ? withoutReported(JSON.parse(text, reviveDates) as WaterfallItem[]) : [];
    },
    write(items: readonly WaterfallItem[]): void {
      const kept = items.slice(0, MOST).map((item) => ({ ...item, highlightedComment: undefined }));
      // Without room on the disk the next visit begins empty.
      GStorage.localCache.put(key, JSON.stringify(kept)).catch(() => {});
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
