import { adapters } from "./AdapterRegistry";
import type { Box } from "./Box";
import type { CompactWhen } from "./Journal";
import { openBoxes } from "./openBoxes";
import type { RecordAdapter } from "./RecordAdapter";

function moreDeletedThan(limit: number): CompactWhen {
  return (_entries, deletedEntries) => deletedEntries > limit;
}

const RULES = {
  userInfo: moreDeletedThan(4),
  localCache: moreDeletedThan(4),
  setting: undefined,
  historyWord: moreDeletedThan(10),
  video: undefined,
  projects: undefined,
  folders: undefined,
};

type BoxName = keyof typeof RULES;

let opening = false;
let boxes: Record<BoxName, Box> | undefined;

function opened(name: BoxName): Box {
  if (!boxes) throw new Error(`GStorage is not initialised: ${name} can't be read yet`);
  return boxes[name];
}

/** A start shows fresh home feeds, and the activity card again if it was hidden. */
function isStaleAtStart(key: string): boolean {
  return key.startsWith("home_feed_") || key === "discover_activity_hidden_v2";
}

/** The app's boxes, open from start-up until the page closes. */
export const GStorage = {
  /** Opens all boxes, once. `records` are the adapters of the records that boxes may hold. */
  async init(records: readonly RecordAdapter[] = []): Promise<void> {
    if (opening) throw new Error("GStorage is already initialised");
    opening = true;
    GStorage.regAdapter(records);
    boxes = await openBoxes("boxes", RULES);

    const { localCache } = boxes;
    // Gone from memory at once: start-up needn't wait for the disk, nor fail with it.
    localCache.deleteAll(localCache.keys().filter(isStaleAtStart)).catch(() => {});
  },

  regAdapter(records: readonly RecordAdapter[]): void {
    records.forEach((adapter) => adapters.register(adapter));
  },

  get userInfo() {
    return opened("userInfo");
  },
  get localCache() {
    return opened("localCache");
  },
  get setting() {
    return opened("setting");
  },
  get historyword() {
    return opened("historyWord");
  },
  get video() {
    return opened("video");
  },
  get projects() {
    return opened("projects");
  },
  get folders() {
    return opened("folders");
  },
};
