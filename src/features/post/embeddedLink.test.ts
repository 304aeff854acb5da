/*
 * Checks which texts yield a link and which come back untouched.
 */
import { expect, it } from "vitest";
import { splitEmbeddedLink } from "./embeddedLink";

// The cases vary the dollar signs, quotes, spaces, key case and key order.
it.each([
  ["新活动 ${{title:'报名', href:'p'}}$ 快来", "新活动  快来", { title: "报名", href: "p" }],
  [
    '看 {{ href: https://a.cn/x?b=1 , Title: "这里" }}',
    "看",
    { title: "这里", href: "https://a.cn/x?b=1" },
  ],
  ["花 $5 {{title:店,href:https://a.cn}}", "花 $5", { title: "店", href: "https://a.cn" }],
])("finds the link in %j", (text, shown, link) =>
  expect(splitEmbeddedLink(text)).toEqual({ text: shown, link }),
);

// The last case has a whole block but an empty href.
it.each(["", "没有链接", "{{没写完", "反了 }} {{", "{{title:报名, href:}}"])(
  "leaves %j as it is",
  (text) => expect(splitEmbeddedLink(text)).toEqual({ text }),
);
