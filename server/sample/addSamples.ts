import type { Backend } from "../Backend";
import { addSampleAssets } from "./assets";
import { addSampleChats } from "./chats/addSampleChats";
import { addSampleEconomy } from "./economy";
import { addSampleFaces } from "./faces";
import { addSampleFollows } from "./follows";
import { addSampleMarketScripts } from "./marketScripts/addSampleMarketScripts";
import { addSampleFriendships } from "./friendships";
import { addSampleNotices } from "./notices";
import { addSampleNeighbours, addSamplePeople } from "./people";
import {
  addSampleCirclePosts,
  addSamplePosts,
  addSampleUnseenPosts,
  addSampleVideos,
} from "./posts/addSamplePosts";
import { addSamplePurchases } from "./purchases";
import { addSampleScripts } from "./scripts";
import { addSampleTemplates } from "./templates";

/** By the name under which the store remembers that they were added. */
const SAMPLES = {
  people: addSamplePeople,
  neighbours: addSampleNeighbours,
  economy: addSampleEconomy,
  follows: addSampleFollows,
  friendships: addSampleFriendships,
  faces: addSampleFaces,
  marketScripts: addSampleMarketScripts,
  purchases: addSamplePurchases,
  scripts: addSampleScripts,
  posts: addSamplePosts,
  videos: addSampleVideos,
  circle: addSampleCirclePosts,
  unseenPosts: addSampleUnseenPosts,
  notices: addSampleNotices,
  templates: addSampleTemplates,
  assets: addSampleAssets,
  chats: addSampleChats,
};

/** Adds each kind of sample content once: what someone deletes stays deleted. */
export function addSamples(backend: Backend, wanted: "all" | "people"): void {
  const added = backend.store.collection("samples");
  for (const [id, add] of Object.entries(SAMPLES)) {
    if (added.get(id) || (wanted === "people" && id !== "people")) continue;
    backend.store.transaction(() => {
      add(backend);
      added.put({ id });
    });
  }
}
