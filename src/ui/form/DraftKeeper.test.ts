import { expect, it } from "vitest";
import { Scope } from "../../kernel/Scope";
import { DraftKeeper, type Writing } from "./DraftKeeper";

class Page implements Writing {
  readonly scope = new Scope();
  readonly draft = new DraftKeeper(this);
  written = "";
  saved: string[] = [];

  get isBegun() {
    return this.written !== "";
  }

  keep() {}

  async save() {
    this.saved.push(this.written);
    return "已保存";
  }
}

it.each<[string, (page: Page) => unknown, string[]]>([
  ["nothing written", () => {}, []],
  ["unsaved words", (page) => (page.written = "一"), ["一"]],
  ["words that were given up", (page) => ((page.written = "一"), page.draft.settle()), []],
  ["words written after a draft", writeOnAfterDraft, ["一", "一二"]],
  ["work that was handed over", (page) => publish(page, async () => {}), []],
  ["work that nobody took", (page) => publish(page, () => Promise.reject(new Error())), ["一"]],
])("a page that closes by itself with %s", async (_, write, saved) => {
  const page = new Page();
  page.draft.begin();
  await write(page);
  page.scope.end();
  expect(page.saved).toEqual(saved);
});

async function writeOnAfterDraft(page: Page) {
  page.written = "一";
  await page.draft.save();
  page.written = "一二";
}

async function publish(page: Page, send: () => Promise<void>) {
  page.written = "一";
  await page.draft.handOver(send).catch(() => {});
}
