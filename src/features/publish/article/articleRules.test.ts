/*
 * Checks the rules for line breaks around pictures, and the way from the editor's parts to a
 * post's description and back. The short drawings are turned into real text first and the results
 * back into drawings, so that expected and actual lines can be compared at a glance.
 */
import { expect, it } from "vitest";
import { environment } from "../../../api/environment";
import { readArticle } from "../../../posts/article";
import { type Insert, missingLines, partsOf, sparingLines, writeArticle } from "./articleRules";

environment.apiRootUrl = "https://api.test";
const SEA = "https://api.test/media/sea.jpg";
const HILL = "https://api.test/media/hill.jpg?w=1";

/** "#" is a picture and "/" a line break. */
const text = (drawn: string) => drawn.replaceAll("/", "\n").replaceAll("#", "\uFFFC");

/**
 * Applies the steps as an editor would: insert, then pass over the retained characters. For "#/"
 * the steps are insert a break, retain 1, insert a break, retain 1, which gives "/#//". Text after
 * the last step is added unchanged, so no steps at all return the input.
 */
function completed(drawn: string): string {
  let rest = text(drawn);
  let done = "";
  for (const { retain = 0, insert = "" } of missingLines(rest)) {
    done += `${insert}${rest.slice(0, retain)}`;
    rest = rest.slice(retain);
  }
  return (done + rest).replaceAll("\n", "/").replaceAll("\uFFFC", "#");
}

it.each([
  ["a/", "a/"],
  ["#/", "/#//"],
  ["a#b/", "a/#/b/"],
  ["a/##/", "a/#//#//"],
  ["a/#/#/b/", "a/#//#/b/"],
  ["a/#b#/", "a/#/b/#//"],
])("adds lines to write in above and below the pictures in %s", (drawn, expected) => {
  expect(completed(drawn)).toBe(expected);
  // A completed text must need no further change, or each correction would cause another.
  expect(completed(expected)).toBe(expected);
});

it.each([
  ["text and the line break above a picture", "ab/#/c/", [1, 2], [1, 1]],
  ["the line break below a picture and text", "ab/#/c/", [4, 2], [5, 1]],
  ["the only break between two pictures' lines", "/#//#//", [2, 1], [3, 0]],
  ["a picture and everything around it", "ab/#/c/", [1, 5], [1, 5]],
  ["a picture alone", "ab/#/c/", [3, 1], [3, 1]],
])("when %s is selected, replaces only what no picture needs", (_, drawn, selected, expected) => {
  const [index = 0, length = 0] = selected;
  // For [1, 2] in "ab/#/c/" the selection ends right before the picture, so its break is spared
  // and [1, 1] remains. For [2, 1] in "/#//#//" the only selected character is the break below a
  // picture, so the start moves to 3 and nothing is left.
  const spared = sparingLines(text(drawn), { index, length });
  expect([spared.index, spared.length]).toEqual(expected);
});

it("writes a description from which readers of the post get the same text and pictures", () => {
  const parts: Insert[] = [
    { insert: "清晨\n\n出门\n" },
    { insert: { image: SEA } },
    { insert: "\n\n" },
    { insert: { image: ` ${HILL} ` } },
    { insert: "\n\u200b回\u00a0家\n" },
    { insert: { image: "/documents/still-on-its-way.jpg" } },
    { insert: "\n" },
  ];
  // The blank line between the two pictures disappears, as do the invisible characters, the spaces
  // around the address and the picture that still has a local path.
  const description = writeArticle(parts);
  expect(description).toBe(`清晨\n\n出门\n${SEA}\n${HILL}\n\n回家`);
  expect(readArticle(description).parts.map(({ value }) => value)).toEqual([
    "清晨",
    "出门",
    SEA,
    HILL,
    "回家",
  ]);
  // The round trip keeps the empty line before the last text: of the two breaks after the picture,
  // only the one right beside it is dropped.
  expect(writeArticle(partsOf(description))).toBe(description);
});
