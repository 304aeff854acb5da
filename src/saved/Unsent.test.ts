/*
 * Checks that unfinished words outlive their page, are shared between pages at one place and stay
 * with their owner. `open` makes a letter and binds it to its place as a page would. Stored words
 * are shared by all tests, so each one starts as lin with an empty cache.
 */
import "fake-indexeddb/auto";
import { makeAutoObservable, runInAction } from "mobx";
import { afterEach, beforeAll, beforeEach, expect, test } from "vitest";
import { session } from "../api/Session";
import { GStorage } from "../storage/GStorage";
import { Unsent } from "./Unsent";
import { unsentWords } from "./unsentWords";

/**
 * Plays the part of a page. MobX makes `send` an action, so reactions see the new text and the
 * sending state together, never one without the other.
 */
class Letter {
  text = "";
  isSending = false;

  constructor(public place: string) {
    makeAutoObservable(this);
  }

  /**
   * An empty text counts as nothing to keep.
   */
  get unsent() {
    return this.text || undefined;
  }

  resume(text = "") {
    this.text = text;
  }

  send(isSending: boolean, text = this.text) {
    this.isSending = isSending;
    this.text = text;
  }
}

const closings: (() => void)[] = [];

function open(place = "chat/su") {
  const letter = new Letter(place);
  // The place is passed as a function, so a test can move an open letter by setting `place`.
  const close = new Unsent(() => letter.place, letter).keep();
  closings.push(close);
  return Object.assign(letter, { close });
}

const become = (id: string | undefined) => runInAction(() => (session.ownerId = id));

beforeAll(() => GStorage.init());

beforeEach(async () => {
  become("lin");
  await GStorage.localCache.clear();
});

// Taking the closings out of the array keeps them from running again after the next test. Some
// letters are closed already, so closing twice must do no harm.
afterEach(() => closings.splice(0).forEach((close) => close()));

test("words are kept by place, and all pages open there show the newest", () => {
  const first = open();
  first.resume("在");
  first.resume("在吗");
  first.close();
  const [again, elsewhere, tab] = [open(), open("chat/chen"), open()];
  expect([again.text, elsewhere.text]).toEqual(["在吗", ""]);

  tab.resume("在吗？");
  expect(again.text).toBe("在吗？");
  tab.resume("");
  expect([again.text, open().text]).toEqual(["", ""]);
});

test("a page that gets another place leaves nothing at the old one", () => {
  const story = open("idea/new");
  story.resume("一个故事");
  // Both change in one action, so the emptied text is seen while the old place is still known, and
  // the words there are deleted.
  runInAction(() => {
    story.text = "";
    story.place = "idea/1";
  });
  story.resume("再长一点");
  expect([open("idea/new").text, open("idea/1").text]).toEqual(["", "再长一点"]);
});

test("words that are being sent show on no other page, unless sending fails", () => {
  const page = open();
  page.resume("好看");
  page.send(true);
  // The page closes while sending, yet the end of sending must still reach the other page.
  page.close();
  const later = open();
  expect(later.text).toBe("");
  page.send(false);
  expect(later.text).toBe("好看");

  later.send(true);
  later.close();
  // Success empties the text before sending ends, so nothing is left to give back.
  later.send(true, "");
  later.send(false);
  expect(open().text).toBe("");
});

test.each([
  ["sent", ""],
  ["not sent", "好看"],
])("words that are written while others are being sent stay when those are %s", (_, left) => {
  const page = open();
  page.resume("好看");
  page.send(true);
  page.close();
  const later = open();
  // From here the stored words are those of the later page. The outcome of the first sending must
  // not replace them, whether its text comes back or not.
  later.resume("还想看");
  expect(page.text).toBe("好看");
  page.send(false, left);
  expect(later.text).toBe("还想看");
  expect(open().text).toBe("还想看");
});

test("nobody finds another's words; a guest who logs in finds their own", async () => {
  const page = open();
  page.resume("给苏小满");
  become("chen");
  expect(page.text).toBe("");
  page.resume("陈屿写的");
  become("lin");
  expect(page.text).toBe("给苏小满");

  become(undefined);
  expect(page.text).toBe("");
  page.resume("还没登录");
  // The guest's words show before they are adopted, because `textAt` looks in the guest's folder
  // first.
  become("lin");
  expect(page.text).toBe("还没登录");
  await unsentWords.adopt("lin");
  expect(page.text).toBe("还没登录");
  become("chen");
  expect(page.text).toBe("陈屿写的");
  page.close();
  // Adopting moves the words, so the next guest finds none.
  become(undefined);
  expect(open().text).toBe("");
});
