/*
 * Checks how two changed versions of a text are joined, sentence by sentence or phrase by phrase.
 * `keepBoth` settles the sentences that both sides changed differently.
 */
import { expect, it } from "vitest";
import { BEFORE_PHRASE, keepBoth, mergeTexts } from "./mergeTexts";

const BASE = "雨夜。林夏推开门。";

it.each([
  ["雨夜。林夏推开门。灯灭了。", "雨夜。林夏推开门。有人。", "雨夜。林夏推开门。有人。灯灭了。"],
  [`${BASE}灯灭了。`, `${BASE}灯灭了。有人。`, `${BASE}灯灭了。有人。`],
  [`${BASE}灯灭了。`, "雪夜。林夏推开门。灯灭了。", "雪夜。林夏推开门。灯灭了。"],
  [`起风了。${BASE}`, "起风了。雨夜。林夏关上门。", "起风了。雨夜。林夏关上门。"],
  [`${BASE}林夏推开门。`, "雪夜。林夏推开门。有人。", "雪夜。林夏推开门。有人。林夏推开门。"],
  ["雪夜。林夏推开门。", "雨夜。林夏关上门。", "雪夜。林夏关上门。"],
  ["雨夜。林夏踢开门。", "雨夜。林夏撞开门。", "雨夜。林夏撞开门。\n林夏踢开门。"],
  ["林夏推开门。", "雨夜。林夏推开门。她愣住了。", "林夏推开门。她愣住了。"],
])("joins %j with %j", (mine, theirs, both) => {
  expect(mergeTexts(BASE, mine, theirs, keepBoth)).toBe(both);
});

// In the fourth row two neighbouring sentences conflict. They are settled as one piece, so each
// side's pair stays together.
it.each([
  ["甲一。乙。丙。丁。戊一。", "甲。乙。丙二。丁。戊。", "甲一。乙。丙二。丁。戊一。"],
  ["甲一。乙。丙一。丁。戊。", "甲。乙二。丙。丁二。戊。", "甲一。乙二。丙一。丁二。戊。"],
  ["甲一。乙。丙。丁。戊一。", "甲。乙。丙。丁。戊二。", "甲一。乙。丙。丁。戊二。\n戊一。"],
  [
    "甲一。乙一。丙。丁。戊。",
    "甲二。乙二。丙。丁。戊。",
    "甲二。乙二。\n甲一。乙一。丙。丁。戊。",
  ],
  ["甲。乙。丙。丁。戊。己。", "甲一。乙。丙。丁。戊一。己。", "甲一。乙。丙。丁。戊一。己。"],
])("keeps every change and doubles nothing: %j and %j", (mine, theirs, both) => {
  expect(mergeTexts("甲。乙。丙。丁。戊。", mine, theirs, keepBoth)).toBe(both);
});

it("doesn't repeat a sentence again and again when two people keep adding to it", () => {
  let [seen, mine, theirs] = [BASE, BASE, BASE];
  for (let round = 0; round < 5; round++) {
    [mine, theirs] = [`${mine}她`, `${theirs}他`];
    theirs = mergeTexts(seen, theirs, mine, keepBoth);
    seen = mine = theirs;
  }
  // The first round adds no line: both additions go into the empty place after the last sentence
  // and become "她他". In the four later rounds both sides extend that same last sentence, and each
  // conflict adds one line, which makes five.
  expect(theirs.split("\n")).toHaveLength(5);
});

it("adds the phrases of both to the prompt of a picture", () => {
  const [mine, theirs] = ["全景，雨夜，一盏红灯", "全景，雨夜，一只白猫"];
  // The empty text from `settle` would show up as missing phrases. Additions at the same place are
  // joined without it, those of `theirs` first.
  const both = mergeTexts("全景，雨夜", mine, theirs, () => "", BEFORE_PHRASE);
  expect(both).toBe("全景，雨夜，一只白猫，一盏红灯");
});
