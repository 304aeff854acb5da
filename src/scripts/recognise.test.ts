import { expect, it } from "vitest";
import { DialogueModel } from "../api/scripts/DialogueModel";
import { asFormerLines } from "./recognise";

const linesOf = (contents: string) =>
  [...contents].map((content, index) => new DialogueModel({ id: `s-${index + 1}`, content }));

const NEW = expect.stringMatching(/.{36}/);

it.each([
  ["is reworded", "甲丁丙", ["s-1", "s-2", "s-3"]],
  ["is gone", "乙丙", ["s-2", "s-3"]],
  ["has come before them", "丁甲乙丙", [NEW, "s-1", "s-2", "s-3"]],
  ["is said again", "甲乙丙甲", ["s-1", "s-2", "s-3", "s-4"]],
])("recognises lines without ids when one %s", (_, contents, ids) => {
  expect(asFormerLines(linesOf(contents), linesOf("甲乙丙")).map(({ id }) => id)).toEqual(ids);
});
