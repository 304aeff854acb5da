import { bestEffort } from "../kernel/bestEffort";
import { Box } from "./Box";
import { openBoxes } from "./openBoxes";

const boxes = {
  userInfo: new Box("userInfo"),
  localCache: new Box("localCache"),
  setting: new Box("setting"),
  historyword: new Box("historyWord"),
  video: new Box("video"),
  projects: new Box("projects"),
  folders: new Box("folders"),
};

let opening = false;

export const GStorage = {
  ...boxes,

  async init(): Promise<void> {
    if (opening) throw new Error("GStorage is already initialised");
    opening = true;
    await openBoxes("boxes", Object.values(boxes));

    const { localCache } = boxes;
    // Not awaited: the values are gone from memory at once, and the app can start even if the disk fails.
    bestEffort(localCache.deleteAll(localCache.keys().filter(isStaleAtStart)));
  },
};

/** Nothing reads these entries. */
function isStaleAtStart(key: string): boolean {
  return key.startsWith("home_feed_") || key === "discover_activity_hidden_v2";
}
