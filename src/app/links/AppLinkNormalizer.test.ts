/*
 * Checks the normalizer with a table of raw texts and the link expected from each, where undefined
 * means that no link is found.
 */
import { expect, it } from "vitest";
import { AppLinkNormalizer } from "./AppLinkNormalizer";

// Rows cover nested quotes and brackets, intent links, bare paths, links inside sentences and
// texts without a link.
it.each([
  ["“ nimbo://circle/post?post_id=9 ”", "nimbo://circle/post?post_id=9"],
  ['["zelk://post/5"]', "zelk://post/5"],
  ["intent://circle/post?post_id=1#Intent;scheme=x;end", "nimbo://circle/post?post_id=1"],
  ["intent://#Intent;end", undefined],
  ["/my/publish?id=3#Intent;scheme=x;end", "/my/publish?id=3"],
  ["看看 https://nimbo.test/post/5 这个", "https://nimbo.test/post/5 这个"],
  ["打开 /my/assets?id=3 即可", "/my/assets?id=3 即可"],
  ["先看 /circle 再看 /my/assets", "/my/assets"],
  ["javascript:alert(1)", undefined],
  ["今天天气不错", undefined],
  [" '' ", undefined],
])("finds in %j the link %j", (text, link) => {
  expect(AppLinkNormalizer.normalizeToAppLink(text)).toBe(link);
});
