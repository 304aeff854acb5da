/*
 * Runs forgetOnSignOut against an IndexedDB in memory, with entries of two accounts, and checks
 * that signing one out removes just its copies of server data.
 */
import "fake-indexeddb/auto";
import { expect, it, vi } from "vitest";
import { session } from "../api/Session";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import { forgetOnSignOut } from "./forgetOnSignOut";

const keysOf = (owner: string, names: string[]) => names.map((name) => ownedKey(name, owner));

it("keeps of an account that signs out only the data that the server doesn't have", async () => {
  await GStorage.init();
  const { historyword, localCache, projects, userInfo } = GStorage;
  const lasting = ["post_drafts", "cart_items"];
  const copies = ["own_profile", "liked_posts", "cached_scripts_fetched_at"];
  // One name begins with the other, so a match by mere prefix would delete the wrong account's
  // entries.
  for (const owner of ["lin", "lina"]) {
    const keys = [...keysOf(owner, [...lasting, ...copies]), `${ownedKey("unsent", owner)}/chat/1`];
    for (const key of keys) await localCache.put(key, 1);
    await historyword.put(ownedKey("search", owner), ["猫"]);
    await projects.put(ownedKey("copy_1", owner), "剧本");
  }
  await userInfo.put("phone", "13800000001");
  // Taken before the sign-out, to compare with what is left.
  const others = localCache.keys().filter((key) => key.includes("lina"));

  forgetOnSignOut();
  session.signOuts.send("lin");
  // Once this is empty the deletion is under way, so the next entry counts as a late one.
  await vi.waitFor(() => expect(userInfo.keys()).toEqual([]));
  // An earlier request may store its answer this late.
  await localCache.put(ownedKey("my_likes", "lin"), 1);
  const kept = [...keysOf("lin", lasting), ...others];
  await vi.waitFor(() => expect(localCache.keys().toSorted()).toEqual(kept.toSorted()));
  // One entry for each account: searches and scripts outlast the sign-out.
  expect(historyword.keys()).toHaveLength(2);
  expect(projects.keys()).toHaveLength(2);
});
