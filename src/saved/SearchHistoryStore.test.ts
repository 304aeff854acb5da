/*
 * Checks the order, the limit and the separation by account of the search history, on an in-memory
 * IndexedDB. The mocked session is observable, so a change of account reaches whatever reads the
 * keywords.
 */
import "fake-indexeddb/auto";
import { autorun, runInAction } from "mobx";
import { beforeAll, expect, test, vi } from "vitest";
import { session } from "../api/Session";
import { GStorage } from "../storage/GStorage";
import { SearchHistoryStore } from "./SearchHistoryStore";

// Vitest moves this call above the imports, so the factory has to import mobx itself.
vi.mock("../api/Session", async () => {
  const { observable } = await import("mobx");
  return { session: observable({ currentUser: undefined }) };
});

function signIn(id?: string) {
  runInAction(() => Object.assign(session, { currentUser: id && { id } }));
}

beforeAll(() => GStorage.init());

test("the newest 20 keywords stay, each once", async () => {
  const history = new SearchHistoryStore("many");
  const words = Array.from({ length: 25 }, (_, index) => `词${index}`);
  // The adds don't wait for each other. Of 25 words 词24 to 词5 stay, then the trimmed 词10 moves to
  // the front and the blank one is ignored.
  await Promise.all([...words, " 词10 ", "  "].map((word) => history.add(word)));
  expect(history.keywords).toHaveLength(20);
  expect(history.keywords.slice(0, 3)).toEqual(["词10", "词24", "词23"]);

  await history.remove("词24");
  expect(history.keywords.slice(0, 2)).toEqual(["词10", "词23"]);
});

test("a guest's searches don't show to an account", async () => {
  const history = new SearchHistoryStore("search_history_keywords_v1");
  const seen: string[][] = [];
  const stop = autorun(() => seen.push(history.keywords));
  await history.add("短剧");
  signIn("1");
  await history.add("猫");
  signIn();
  stop();
  // One entry for each change of words or account; the guest's words return after signing out.
  expect(seen).toEqual([[], ["短剧"], [], ["猫"], ["短剧"]]);
});
