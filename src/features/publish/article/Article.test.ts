/*
 * Checks that `is_ai` is right in a draft and survives reading the draft back. The value 0 stands
 * for AI involvement and 1 for none.
 */
import { expect, it } from "vitest";
import { type Article, articleIn, draftOf, EMPTY } from "./Article";

const GENERATED = "https://a/generated.jpg";
const OWN = "https://a/own.jpg";
const parts = (image: string) => [{ insert: { image } }, { insert: "字\n" }];

it.each<[string, Partial<Article>, number]>([
  ["with a picture by an AI", { parts: parts(GENERATED) }, 0],
  ["whose AI picture was replaced by the author's own", { parts: parts(OWN) }, 1],
  ["whose author declares that no AI was involved", { parts: parts(GENERATED), declared: 1 }, 1],
])("declares an article %s correctly, also after it was saved as a draft", (_, written, isAi) => {
  const draft = draftOf({ ...EMPTY, generated: [GENERATED], ...written });
  expect(draft.is_ai).toBe(isAi);
  // In the third case the pictures alone would give 0, so `articleIn` has to restore the author's
  // declaration.
  expect(draftOf(articleIn(draft)).is_ai).toBe(isAi);
});
