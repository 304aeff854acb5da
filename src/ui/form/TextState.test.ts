/*
 * Runs events through `nextState`, starting from `EMPTY`, and checks that the app's text and the
 * field's text are kept apart while a word is being composed. Each result is fed back in as the
 * next state, so the order of the events matters.
 */
import { expect, it } from "vitest";
import { EMPTY, nextState, type TextEvent } from "./TextState";

const after = (...events: readonly TextEvent[]) => events.reduce(nextState, EMPTY);

const shown = (text: string) => ({ type: "shown", text }) as const;
const written = (text: string) => ({ type: "written", text }) as const;
const wanted = (text: string) => ({ type: "wanted", text }) as const;
const begun = { type: "word begun" } as const;
const done = { type: "word done" } as const;

it("tells the app each letter of an unfinished word, and remembers the text before that word", () => {
  const writing = after(shown("住在"), begun, written("住在h"), written("住在hai"));
  expect(writing).toMatchObject({ known: "住在hai", former: "住在" });
  expect(nextState(writing, written("住在海边"))).toMatchObject({ former: "住在" });
  // The last event repeats the text already in `told`, so it changes nothing but `former`, which
  // may move on now that composing is over.
  const chosen = [written("住在海边"), done, written("住在海边")].reduce(nextState, writing);
  expect(chosen).toMatchObject({ known: "住在海边", former: "住在海边" });
});

it.each([
  ["with the word's letters in it", "夜里，灯塔hai的尽头", "夜里，灯塔海的尽头"],
  ["without them", "夜里，灯塔的尽头", "夜里，灯塔海的尽头"],
])("puts a finished word into a text that the app has set meanwhile, %s", (_, news, joined) => {
  const writing = after(shown("灯塔的尽头"), begun, written("灯塔hai的尽头"), wanted(news));
  expect(writing).toMatchObject({ isWaiting: true, known: news, told: "灯塔hai的尽头" });
  const chosen = nextState(writing, written("灯塔海的尽头"));
  // The word began at 2 in the field's text, which is 5 in the app's, behind “夜里，”. If “hai”
  // stands there, the finished word replaces it, otherwise it is inserted.
  expect(chosen).toMatchObject({ isWaiting: true, known: joined });
  expect([done, shown(joined)].reduce(nextState, chosen)).toMatchObject({
    isWaiting: false,
    former: joined,
    told: joined,
  });
});

it("drops an unfinished word when the text was sent", () => {
  // “稍后” has to wait for the word, but the empty text ends the waiting although no "word done" has
  // come.
  const sent = after(shown("在"), begun, written("在ma"), wanted("稍后"), wanted(""));
  expect(sent).toMatchObject({ isWaiting: false, known: "" });
});
