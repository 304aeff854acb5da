/*
 * Checks which fields of a payload reach the link, and that a payload without a usable path makes
 * none.
 */
import { expect, it } from "vitest";
import { weChatLink } from "./weChatLink";

it.each([
  [
    { path: "circle/post", post_id: 12, userCode: "X", spy: 1 },
    "/circle/post?post_id=12&user_code=X",
  ],
  [
    { path: "/activity-webview", url: "https://a.test/?b=1&c=2" },
    "/activity-webview?url=https%3A%2F%2Fa.test%2F%3Fb%3D1%26c%3D2",
  ],
  [{ path: " ", post_id: 12 }, undefined],
  [{ post_id: 12 }, undefined],
  [null, undefined],
])("makes of %j the link %s", (payload, link) => {
  // The null case arrives as the text `null`, which is valid JSON but no record.
  expect(weChatLink(JSON.stringify(payload))).toBe(link);
});
