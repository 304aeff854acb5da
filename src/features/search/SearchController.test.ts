import "fake-indexeddb/auto";
import { runInAction } from "mobx";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { session } from "../../api/Session";
import type { Post } from "../../posts/Post";
import { type SearchResult, searchPostsNew } from "../../posts/calls/search";
import { GStorage } from "../../storage/GStorage";
import { SearchController } from "./SearchController";
import { SEARCHES } from "./searchKinds";

vi.mock("../../api/Session", async () => {
  const { observable, reaction } = await import("mobx");
  const fake = observable({
    currentUser: undefined as { id: string } | undefined,
    onPersonChange: (listener: () => void) =>
      reaction(
        () => fake.currentUser?.id,
        () => listener(),
      ),
  });
  return { session: fake };
});
vi.mock("../../posts/circle/CirclePlayer", () => ({
  CirclePlayer: class {
    clear() {}
  },
}));
vi.mock("../../posts/calls/search", () => ({ searchPostsNew: vi.fn() }));

vi.stubGlobal("window", new EventTarget());

const answers = new Map<string, () => Promise<void>>();
let search: SearchController;

beforeAll(() => GStorage.init());
beforeEach(() => {
  answers.clear();
  vi.mocked(searchPostsNew).mockImplementation(
    ({ keyword }) =>
      new Promise((resolve) => {
        const items = [{ id: keyword, userId: "" } as Post];
        const found: SearchResult = { items, hasMore: false, people: [] };
        answers.set(keyword, async () => {
          resolve(found);
          await new Promise((next) => setTimeout(next));
        });
      }),
  );
  signIn(undefined);
  search = new SearchController(SEARCHES.home);
  search.onOpen();
});

function signIn(id: string | undefined) {
  runInAction(() => Object.assign(session, { currentUser: id && { id } }));
}

/** Like the page, loads the open tab's list when it is first looked at. */
function shown(): string[] | undefined {
  const list = search.results?.postsOf(search.kind.tabs[search.tab]!);
  if (list?.posts.state === "new") void list.show();
  return list?.posts.items.map(({ id }) => id);
}

function look(keyword: string) {
  search.search(keyword);
  shown();
}

it.each([
  ["in their order", ["猫", "猫咪", "猫咪咖啡"]],
  ["the newest first", ["猫咪咖啡", "猫咪", "猫"]],
  ["the oldest last", ["猫咪", "猫咪咖啡", "猫"]],
])("shows only what the last words found, with answers %s", async (_, order) => {
  for (const keyword of ["猫", "猫咪", "猫咪咖啡"]) look(keyword);
  let hasAnswered = false;
  for (const keyword of order) {
    await answers.get(keyword)!();
    hasAnswered ||= keyword === "猫咪咖啡";
    expect(shown()).toEqual(hasAnswered ? ["猫咪咖啡"] : []);
  }
});

it("shows nothing while the person types on, whatever arrives", async () => {
  look("猫");
  search.type("猫咪");
  await answers.get("猫")!();
  expect(shown()).toBeUndefined();
  search.search("  ");
  expect(shown()).toBeUndefined();
});

it("searches also when the history can't be kept", async () => {
  vi.spyOn(search.history, "add").mockRejectedValue(new Error("full"));
  look("猫");
  await answers.get("猫")!();
  expect(shown()).toEqual(["猫"]);
});

it("goes on for a guest who logs in, and hides everything from the next person", () => {
  look("猫");
  const before = search.results;
  signIn("1");
  expect(search.results).toMatchObject({ keyword: "猫" });
  expect(search.results).not.toBe(before);
  signIn("2");
  expect(search).toMatchObject({ results: undefined, text: "" });
  expect(search.history.keywords).toEqual([]);
});
