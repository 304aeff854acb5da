/*
 * Checks which part of a new text `fitText` lets in and which message it gives. The fields are
 * drawn as strings: `|` is the caret, and brackets enclose the selection that the new text
 * replaces.
 */
import { expect, it } from "vitest";
import { fitText, type TextLimits } from "./fitText";

const family = "👨‍👩‍👧‍👦";
const noSlash = (text: string) => (text.includes("/") ? "不能有斜线" : undefined);

it.each<[string, string, string, TextLimits, string, string?]>([
  ["as much as there is room for", "灯塔|", "的尽头", { limit: 4 }, "的尽", "最多4个字"],
  ["characters as people count them", "灯塔|", family, { limit: 3 }, family],
  ["what takes the place of a selection", "灯[塔的尽]头", "火阑珊", { limit: 5 }, "火阑珊"],
  ["nothing more where a longer text has come", "灯塔的尽头|", "啊", { limit: 3 }, "", "最多3个字"],
  ["no new lines", "|", "灯\r\n塔", { isOneLine: true }, "灯塔"],
  [
    "what stood there, if the whole is refused",
    "灯[塔]",
    "/",
    { refusal: noSlash },
    "塔",
    "不能有斜线",
  ],
  ["deletions, whatever is wrong", "/灯[塔]", "", { refusal: noSlash, limit: 1 }, ""],
])("takes %s", (_, field, come, limits, fitting, problem) => {
  // For “灯[塔的尽]头”, `at` is 1, `gone` is “塔的尽” and `former` is “灯塔的尽头”. No mark stands before the
  // first one, so its position also holds once the marks are removed.
  const at = field.search(/[[|]/);
  const gone = /\[(.*)\]/.exec(field)?.[1] ?? "";
  const former = field.replace(/[[\]|]/g, "");
  expect(fitText(former, { at, gone, come }, limits)).toEqual({ come: fitting, problem });
});
