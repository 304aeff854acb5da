import { expect, it } from "vitest";
import { type Article, articleIn, draftOf, EMPTY } from "./Article";

const GENERATED = "https://a/generated.jpg";
const OWN = "https://a/own.jpg";
const parts = (image: string) => [{ insert: { image } }, { insert: "字\n" }];

it.each<[string, Partial<Article>, number]>([
  ["with a picture by an AI", { parts: parts(GENERATED) }, 0],
  ["with an own one in its place", { parts: parts(OWN) }, 1],
  ["whose author says otherwise", { parts: parts(GENERATED), declared: 1 }, 1],
])("an article %s is declared so, also as a draft", (_, written, isAi) => {
  const draft = draftOf({ ...EMPTY, generated: [GENERATED], ...written });
  expect(draft.is_ai).toBe(isAi);
  expect(draftOf(articleIn(draft)).is_ai).toBe(isAi);
});
