/*
 * Checks how a change between two texts is found, and how a caret moves along with it.
 */
import { expect, it } from "vitest";
import { changeBetween, placeIn } from "./textChange";

it.each([
  ["哈哈", "哈哈哈", 1, { at: 0, gone: "", come: "哈" }],
  ["哈哈", "哈哈哈", 3, { at: 2, gone: "", come: "哈" }],
  ["你好吗", "你们好吗", undefined, { at: 1, gone: "", come: "们" }],
  // The two emoji begin with the same code unit.
  ["去😀吧", "去😃吧", undefined, { at: 1, gone: "😀", come: "😃" }],
])("finds what turns %s into %s, typed up to %s", (former, text, caret, change) => {
  expect(changeBetween(former, text, caret)).toEqual(change);
});

// Between two changes, the letters before the caret are searched for: “他在码头” is found at 3, so the
// caret moves from 4 to 7. If none of them is found, it goes behind the new text.
it.each([
  ["before the change", "一|二三", "一二四", "一|二四"],
  ["behind it", "一二|三", "〇一二三", "〇一二|三"],
  [
    "between two changes",
    "他在码头|看船。",
    "夜里，他在码头看远处的船。",
    "夜里，他在码头|看远处的船。",
  ],
  ["in a text that is another", "他在码|头", "全新", "全新|"],
])("keeps a caret in its place %s", (_, former, text, expected) => {
  const place = placeIn(text, former.replace("|", ""), former.indexOf("|"));
  expect(`${text.slice(0, place)}|${text.slice(place)}`).toBe(expected);
});
