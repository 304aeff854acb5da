/*
 * Checks which video `pickVideo` chooses for given frames in a view 700 pixels high. Each case
 * changes only what matters to it and takes the other values from `rest`, a list that is scrolled,
 * touched and at rest.
 */
import { expect, test } from "vitest";
import { type Look, pickVideo } from "./pickVideo";

const rest: Look = {
  height: 700,
  isAtTop: false,
  isUntouched: false,
  direction: 0,
  playing: undefined,
};
const frame = (postId: string, top: number, height = 200) => ({ postId, top, height });

test.each<[string, ReturnType<typeof frame>[], Partial<Look>, string | undefined]>([
  ["none out of sight", [frame("a", -200), frame("b", 700)], {}, undefined],
  ["the one most in sight", [frame("a", -90), frame("b", 300), frame("c", 600)], {}, "b"],
  ["a sliver if there is nothing else", [frame("a", -190)], {}, "a"],
  ["the first one at the top", [frame("a", 0, 100), frame("b", 200, 400)], { isAtTop: true }, "a"],
  [
    "what somebody comes back to",
    [frame("a", 0), frame("b", 650)],
    { isAtTop: true, isUntouched: true, playing: "b" },
    "b",
  ],
  ["the one that a scroll heads for", [frame("a", 0, 300), frame("b", 600)], { direction: 1 }, "b"],
  ["the same on the way back", [frame("a", -100), frame("b", 400)], { direction: -1 }, "a"],
  ["what plays, for a small gain", [frame("a", -12), frame("b", 300)], { playing: "a" }, "a"],
  ["another for a clear gain", [frame("a", -17), frame("b", 300)], { playing: "a" }, "b"],
  ["another once what played is gone", [frame("a", -200), frame("b", 650)], { playing: "a" }, "b"],
])("plays %s", (_, frames, look, expected) => {
  expect(pickVideo(frames, { ...rest, ...look })).toBe(expected);
});
