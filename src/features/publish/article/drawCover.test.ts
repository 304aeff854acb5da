/*
 * Checks `linesOf` with a limit of six characters per line instead of measured pixels, so no
 * canvas is needed.
 */
import { expect, it } from "vitest";
import { linesOf } from "./drawCover";

it.each([
  ["江边的春天", 2, ["江边的春天"]],
  ["我们在江边散步，很慢。", 3, ["我们在江边", "散步，很慢。"]],
  ["abcdefghij", 2, ["abcdef", "ghij"]],
  ["一二三四五六七八九十一二三", 2, ["一二三四五六", "七八九..."]],
  ["一\n二\n三", 2, ["一", "二..."]],
])("breaks %j into lines of a cover", (text, most, lines) => {
  expect(linesOf(text, most, (line) => line.length <= 6)).toEqual(lines);
});
