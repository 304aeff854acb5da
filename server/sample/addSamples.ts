/*
 * Fills an empty backend with sample data by running a list of steps over it, one after the other.
 * The steps share nothing but the backend, so what one writes is there for the next. All of them
 * run in a single transaction.
 */
import type { Backend } from "../Backend";
import { addSampleAssets } from "./assets";
import { addSampleAvatars } from "./avatars";
import { addSampleChats } from "./chats/addSampleChats";
import { addSampleEconomy } from "./economy";
import { addSampleFaces } from "./faces";
import { addNeighbourFollows, addSampleFollows } from "./follows";
import { addSampleMarketScripts } from "./marketScripts/addSampleMarketScripts";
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

/**
 * The order matters: people come first, because later steps look up their accounts, as the avatars
 * do right after.
 */
const SAMPLES = [
  addSamplePeople,
  addSampleNeighbours,
  addSampleAvatars,
  addSampleEconomy,
  addSampleFollows,
  addNeighbourFollows,
  addSampleFaces,
  addSampleMarketScripts,
  addSamplePurchases,
  addSampleScripts,
  addSamplePosts,
  addSampleVideos,
  addSampleCirclePosts,
  addSampleUnseenPosts,
  addSampleNotices,
  addSampleTemplates,
  addSampleAssets,
  addSampleChats,
];

export function addSamples(backend: Backend, wanted: "all" | "people"): void {
  // Any account at all means the store is in use, and then nothing is added.
  if (backend.accounts.all().length > 0) return;
  // If a step fails, the accounts of earlier steps must go too; otherwise the check above would
  // skip the samples next time.
  backend.store.transaction(() => {
    for (const add of wanted === "people" ? [addSamplePeople] : SAMPLES) add(backend);
  });
}
