/*
 * Checks which drafts are left after a visit to a writing page has ended in different ways, and
 * when publishing asks first. `Page` stands for the page: it holds the text and records the place
 * that the keeper reports, from which `reload` builds a second page. The tests share one storage,
 * which is emptied before each of them.
 */
import "fake-indexeddb/auto";
import { makeObservable, observableRef, runInAction } from "mobx";
import { beforeEach, expect, it, vi } from "vitest";
import { pages } from "../../kernel/PageStack";
import { Scope } from "../../kernel/Scope";
import { type DraftContent, postDrafts } from "../../saved/postDrafts";
import { GStorage } from "../../storage/GStorage";
import { DraftKeeper, type DraftPlace, type DraftVisit, type Writing } from "./DraftKeeper";

class Page implements Writing {
  readonly scope = new Scope();
  readonly draft: DraftKeeper;
  place: DraftPlace | undefined;
  written: DraftContent;
  doubt: string | undefined;

  constructor(visit: DraftVisit = {}) {
    // The keeper's constructor only stores `this`, so it may come before `written` is set. `begin`
    // reads the text and has to come last.
    this.draft = new DraftKeeper(this, visit, (place) => (this.place = place));
    this.written = { title: this.draft.found?.title ?? "" };
    // The keeper's autorun reads `written`. If that weren't observable, `type` wouldn't make it
    // run again.
    makeObservable(this, { written: observableRef });
    this.draft.begin();
  }

  /**
   * With an empty title, `hold` drops the stored draft instead of storing the text.
   */
  get isBegun() {
    return this.written.title !== "";
  }

  async prepared() {}

  /**
   * A text in `doubt` makes `giveUp` show it and keep the draft.
   */
  async takeBack() {
    return this.doubt;
  }

  type(title: string) {
    runInAction(() => (this.written = { title }));
  }

  async write(title: string) {
    this.type(title);
    // Stores the text now, without the delay that the keeper gives to later changes.
    await this.draft.hold();
  }

  reload() {
    // The round trip through JSON proves that the place is plain data, as it has to be to outlast
    // a reload.
    return new Page({ place: JSON.parse(JSON.stringify(this.place)) });
  }
}

beforeEach(async () => {
  await GStorage.init().catch(() => {});
  await GStorage.localCache.clear();
});

const titles = () => postDrafts.latestFirst().map(({ title }) => title);

/**
 * Does nothing, so that only what `hold` has stored before is left.
 */
const SUDDEN_END = () => {};

// Each row has an ending and the titles it leaves. Before it, "旧" is a saved draft and "新" the
// changed text that the page has stored beside it, so giving up leaves "旧" and saving leaves "新".
it.each<[string, (page: Page) => unknown, string[]]>([
  ["is cut off by the phone", SUDDEN_END, ["新", "旧"]],
  ["is closed without a question", ({ scope }) => scope.end(), ["新", "旧"]],
  ["is given up", ({ draft }) => draft.giveUp(), ["旧"]],
  ["is given up after a reload", (page) => page.reload().draft.giveUp(), ["旧"]],
  ["is emptied", (page) => page.write(""), ["旧"]],
  ["is saved", ({ draft }) => draft.save(), ["新"]],
  ["is saved after a reload", (page) => page.reload().draft.save(), ["新"]],
  [
    "may have been published already",
    (page) => ((page.doubt = "可能"), page.draft.giveUp()),
    ["新", "旧"],
  ],
  ["fails to be published", (page) => page.draft.handOver(refuse).catch(() => {}), ["新", "旧"]],
  ["is published", publish, []],
])("when a changed draft %s, the drafts left are %s", async (_, end, left) => {
  const { id: draftId } = await postDrafts.save({ title: "旧" });
  const page = new Page({ draftId });
  await page.write("新");
  await end(page);
  expect(titles()).toEqual(left);
});

const refuse = () => Promise.reject(new Error());

/**
 * The table above refers to this while the module loads, so it has to be a hoisted declaration.
 * `refuse` can be a constant, since it is read only when its row runs.
 */
async function publish({ draft }: Page) {
  await draft.handOver(() => postDrafts.letGo(draft.drafts));
}

it.each<[string, () => Promise<string>]>([
  ["saved", async () => (await postDrafts.save({ title: "一" })).id],
  ["held by a tab", async () => (await postDrafts.hold({ title: "一" }, [])).id],
])("asks before a draft that was %s is published in a second tab, too", async (_, begin) => {
  const questions = vi.spyOn(pages, "openOverlay").mockResolvedValue(false);
  const draftId = await begin();
  // All three open the draft before any of them publishes it, as tabs would.
  const [first, second, unchanged] = [0, 1, 2].map(() => new Page({ draftId }));
  await second!.write("一二");
  await publish(first!);
  expect(questions).not.toHaveBeenCalled();

  // Both copies share the origin that the first tab has recorded as published. Each asks once, and
  // the mocked answer is no, so the text of the second tab stays.
  for (const tab of [second!, unchanged!]) await publish(tab);
  expect(questions).toHaveBeenCalledTimes(2);
  expect(titles()).toEqual(["一二"]);
  // A copy of a published draft is still recognised after it was saved and reopened.
  await second!.draft.save();
  questions.mockResolvedValue(true);
  await publish(new Page({ draftId: postDrafts.latestFirst()[0]!.id }));
  expect(questions).toHaveBeenCalledTimes(3);
  expect(titles()).toEqual([]);
  questions.mockRestore();
});

it("goes on with a draft after the phone cut it off, and gives up only the new words", async () => {
  const first = new Page();
  await first.write("一");
  const [{ id: draftId } = { id: "" }] = postDrafts.latestFirst();

  const second = new Page({ draftId });
  await second.write("一二");
  expect(titles()).toEqual(["一二"]);
  // The page had overwritten the draft it opened, so giving up writes the old content back instead
  // of deleting the draft.
  await second.draft.giveUp();
  expect(titles()).toEqual(["一"]);
});

it("saves the first words at once, so that a reload finds them", async () => {
  // With only `setTimeout` faked, the keeper's delay never passes, while `setImmediate` still lets
  // the storing go on. If the first change waited for the delay, `held` would stay unset for all
  // 100 turns and the test would fail.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const page = new Page();
  page.type("一");
  for (let turn = 0; turn < 100 && !page.place?.held; turn++) await new Promise(setImmediate);
  vi.useRealTimers();
  expect(page.reload().written.title).toBe("一");
});

it("leaves a draft alone that is only looked at", async () => {
  const { id: draftId } = await postDrafts.save({ title: "旧" });
  const page = new Page({ draftId });
  // Returns early, since `begin` has marked the opened content as settled.
  await page.draft.hold();
  page.scope.end();
  expect(titles()).toEqual(["旧"]);
});

it("is gone after a reload once it is published", async () => {
  const page = new Page();
  await page.write("一");
  await publish(page);
  // Publishing doesn't report a new place, so the reloaded page still looks for the deleted draft
  // and finds none.
  expect(page.reload().draft.isGone).toBe(true);
});
