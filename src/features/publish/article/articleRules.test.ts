import { expect, it } from "vitest";
import { environment } from "../../../api/environment";
import { readArticle } from "../../../posts/article";
import { type Insert, missingLines, partsOf, takesNeededLine, writeArticle } from "./articleRules";

environment.apiRootUrl = "https://api.test";
const SEA = "https://api.test/media/sea.jpg";
const HILL = "https://api.test/media/hill.jpg?w=1";

/** In these tests "#" is a picture and "/" a line break. */
const text = (drawn: string) => drawn.replaceAll("/", "\n").replaceAll("#", "\uFFFC");

function completed(drawn: string): string {
  let rest = text(drawn);
  let done = "";
  for (const { retain = 0, insert = "" } of missingLines(rest)) {
    done += `${insert as string}${rest.slice(0, retain as number)}`;
    rest = rest.slice(retain as number);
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
])("gives the pictures in %s lines to write around them", (drawn, expected) => {
  expect(completed(drawn)).toBe(expected);
  expect(completed(expected)).toBe(expected);
});

it.each([
  ["the break above a picture", "ab/#/c/", 2, 1, "", true],
  ["the break below a picture", "ab/#/c/", 4, 1, "", true],
  ["words across a picture", "ab/#/c/", 1, 5, "", true],
  ["the same, for as many others", "ab/#/c/", 1, 5, "12345", false],
  ["the same, for a single letter", "ab/#/c/", 1, 5, "x", true],
  ["a picture alone", "ab/#/c/", 3, 1, "", false],
  ["one of three breaks between pictures", "/#///a/#//", 4, 1, "", false],
  ["one of the last two", "/#//a/#//", 3, 1, "", true],
  ["an empty line under the last picture", "/#//a/", 3, 1, "", false],
])("knows whether %s may go", (_, drawn, at, count, typed, isRefused) => {
  const change = [{ retain: at }, { insert: typed }, { delete: count }];
  expect(takesNeededLine(text(drawn), change)).toBe(isRefused);
});

it("writes what readers of a post find again", () => {
  const parts: Insert[] = [
    { insert: "清晨\n\n出门\n" },
    { insert: { image: SEA } },
    { insert: "\n\n" },
    { insert: { image: ` ${HILL} ` } },
    { insert: "\n\u200b回\u00a0家\n" },
  ];
  const description = writeArticle(parts);
  expect(description).toBe(`清晨\n\n出门\n${SEA}\n${HILL}\n\n回家`);
  expect(readArticle(description).parts.map(({ value }) => value)).toEqual([
    "清晨",
    "出门",
    SEA,
    HILL,
    "回家",
  ]);
  expect(writeArticle(partsOf(description))).toBe(description);
});
