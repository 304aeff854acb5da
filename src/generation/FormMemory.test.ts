/*
 * Follows a form's words through sending, leaving and coming back, with runs on a test server.
 * `TestForm` is the smallest form that `FormMemory` can serve: one text, which is both its content
 * and its choices. A test usually opens a form, writes, sends, ends the scope as if the page were
 * left, and opens a second form that must find the right words.
 */
import { makeAutoObservable } from "mobx";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { generateImage, getAimodelStatus } from "../api/generation";
import { decided } from "../api/testDecision";
import { session } from "../api/Session";
import { useTestServer } from "../api/testServer";
import { Scope } from "../kernel/Scope";
import { unsentWords } from "../saved/unsentWords";
import { GStorage } from "../storage/GStorage";
import { FormMemory, type Remembered } from "./FormMemory";

const server = useTestServer({ samples: "people" });
// `send` may wait 50 seconds for a run to end, so a test needs more time than that.
vi.setConfig({ testTimeout: 60_000 });

const QUARTER_HOUR_MS = 15 * 60_000;
const IMAGE = {
  model: "qingcao-image",
  width: 64,
  height: 64,
  taskCount: 1,
  referenceImageUrls: [],
  watermark: true,
};

class TestForm {
  text: string;
  remembered: Remembered<{ text: string }> = {};
  readonly scope = new Scope();
  readonly memory: FormMemory<{ text: string }>;

  constructor(place: string | undefined, { kept, unsent }: Remembered<{ text: string }> = {}) {
    this.text = kept?.text ?? "";
    makeAutoObservable(this, { memory: false });
    // Holds the last state that the memory wants kept, so that a test can pass it to another form,
    // as a page would after a reload.
    const keep = (remembered: typeof this.remembered) => (this.remembered = remembered);
    this.memory = new FormMemory(this, { place, unsent, keep });
  }

  get content() {
    return { text: this.text };
  }

  get choices() {
    return this.text;
  }

  /**
   * `FormMemory` calls this with undefined to empty the form, and the default turns that into an
   * empty text.
   */
  show(content = { text: "" }) {
    this.text = content.text;
  }

  write(text: string) {
    this.text = text;
  }
}

const scopes: Scope[] = [];

/**
 * A visit to the form. It returns only after the run of an earlier visit has been checked, so
 * failed words are already back by then.
 */
async function open(place?: string, remembered?: Remembered<{ text: string }>) {
  const form = new TestForm(place, remembered);
  scopes.push(form.scope);
  form.memory.start(form.scope);
  await form.memory.checkRun();
  return form;
}

/**
 * Sends the form's text and tells the memory about the run. An "endless" run returns at once,
 * while for other outcomes this waits until the server has finished the run.
 */
async function send(form: TestForm, outcome: Parameters<typeof server.setOutcome>[0]) {
  const { text } = form;
  await server.setOutcome(outcome);
  const taskNumber = await generateImage({ ...IMAGE, prompt: text }, decided());
  form.memory.noteSent(text, { taskNumber });
  if (outcome === "endless") return;
  const state = async () => (await getAimodelStatus(taskNumber)).state;
  await vi.waitFor(async () => expect(await state()).not.toBe("running"), 50_000);
}

beforeEach(async () => {
  await server.signIn();
  await GStorage.localCache.clear();
});
// `splice` also empties the list for the next test. Scopes that a test has ended itself are ended
// a second time here.
afterEach(() => scopes.splice(0).forEach((scope) => scope.end()));

it("opens empty during a run, and has the words back after the run has failed", async () => {
  const first = await open("letter");
  first.write("海");
  await send(first, "endless");
  expect(first.text).toBe("海");
  first.scope.end();

  const next = await open("letter");
  // While the run goes on, its words are stored but neither shown nor counted as unsent.
  expect([next.text, unsentWords.count(session.ownerId!)]).toEqual(["", 0]);
  // After this time the endless run counts as failed, so `checkRun` puts the words back and they
  // are unsent again.
  server.pass(QUARTER_HOUR_MS);
  await next.memory.checkRun();
  expect([next.text, unsentWords.count(session.ownerId!)]).toEqual(["海", 1]);
  next.scope.end();
  expect((await open("letter")).text).toBe("海");
});

it.each([
  ["drops the words after a successful run", "done", "", ""],
  ["keeps what was written during a failed run", "failed", "山", "山"],
] as const)("%s", async (_, outcome, written, found) => {
  const first = await open("letter");
  first.write("海");
  await send(first, outcome);
  first.scope.end();

  // Not made with `open`, since the text has to be written before the run is checked. Text in the
  // form then keeps `judge` from showing the old words.
  const next = new TestForm("letter");
  next.memory.start(next.scope);
  next.write(written);
  await next.memory.checkRun();
  expect(next.text).toBe(found);
  next.scope.end();
  expect((await open("letter")).text).toBe(found);
});

// Without a place nothing is stored for later visits, so `isKept` depends on whether the form
// holds anything begun.
it("lets people leave without a question only if nothing could be lost", async () => {
  const kept = { text: "海" };
  const first = await open(undefined, { kept });
  await send(first, "endless");
  // The content is still the given one, which can be loaded again, so even its unfinished run puts
  // nothing at risk.
  expect(first.memory.isKept).toBe(true);
  first.write("海边");
  await send(first, "endless");
  // Changed words are remembered with their run, as they would be lost if it failed.
  expect(first.memory.isKept).toBe(false);
  first.scope.end();

  // The text comes from `kept`, as nothing has changed since sending, and the unfinished run comes
  // from `unsent`.
  const again = await open(undefined, first.remembered);
  expect([again.text, again.memory.isKept]).toEqual(["海边", false]);
  await send(again, "done");
  await again.memory.checkRun();
  expect([again.text, again.memory.isKept]).toEqual(["海边", true]);
});
