/*
 * Checks how `readArticle` splits a long article into paragraphs and pictures, and which addresses
 * it refuses to treat as pictures.
 */
import { expect, it } from "vitest";
import { environment } from "../api/environment";
import { readArticle } from "./article";

environment.apiRootUrl = "https://api.test";
const SEA = "https://a.storage.nimbo.example/sea.jpg";
const LOCAL = "https://api.test/media/pictures/hill.webp";

it("tells an article's paragraphs from its pictures", () => {
  // The last picture repeats the first and is dropped, while the repeated paragraph stays. The
  // address after 看海 shares its line with words, so it remains text.
  const article = readArticle(`\n 清晨 \r\n\n${SEA}\n${LOCAL}\n看海 ${SEA}\n  ${SEA}\n清晨`);
  expect(article.parts.map(({ value }) => value)).toEqual([
    "清晨",
    SEA,
    LOCAL,
    `看海 ${SEA}`,
    "清晨",
  ]);
  expect(article.imageUrls).toEqual([SEA, LOCAL]);
  expect(article.text).toBe(`清晨\n看海 ${SEA}\n清晨`);
});

it.each([
  "https://elsewhere.test/a.jpg",
  "https://oss-north.elsewhere.test/a.jpg?x-oss-process=style",
  "https://elsewhere.test/storage.nimbo.example/a.jpg",
  "https://api.test.elsewhere.test/media/a.jpg",
  "https://api.test/activity/spring",
  "http://[",
])("loads no picture from %s", (url) => {
  expect(readArticle(url)).toEqual({
    parts: [{ kind: "text", value: url }],
    imageUrls: [],
    text: url,
  });
});
