/*
 * Checks how a campaign's id is read from a link, written into a link to share, and added to a
 * post's parameters.
 */
import { expect, it } from "vitest";
import { shareLinkTo, targetIdIn, withTargetId } from "./activityLinks";

it.each([
  ["https://h5.test/#/act?tagetid=7", "7"],
  ["https://h5.test/?targetid=2#/act?target_id=9", "9"],
  ["https://h5.test/?targetid=2#/act", "2"],
  ["https://h5.test/?other=1", ""],
  ["nonsense", ""],
])("finds the campaign's id in the link %s: %j", (link, id) => expect(targetIdIn(link)).toBe(id));

// The query moves behind the hash, where an id under another spelling gives way to `targetid`. A
// link without a hash gets no id.
it.each([
  [
    "https://h5.test/h5/index?from=app#/act?y=2&target_id=9",
    "https://h5.test/h5/index#/act?from=app&y=2&targetid=55",
  ],
  [
    "https://h5.test/#/act?next=/a?b=1&c=2",
    "https://h5.test/#/act?next=%2Fa%3Fb%3D1&c=2&targetid=55",
  ],
  ["https://h5.test/act?a=1", "https://h5.test/act?a=1"],
])("shares %s as %s", (link, shared) => expect(shareLinkTo(link, "55")).toBe(shared));

it("adds the campaign's id to a new post, unless the page has named one", () => {
  expect(withTargetId({ a: 1 }, "55")).toEqual({ a: 1, targetid: "55" });
  // An id under another spelling counts, too, so 55 isn't added beside it.
  expect(withTargetId({ taget_id: "8" }, "55")).toEqual({ taget_id: "8" });
  expect(withTargetId({ a: 1 }, "")).toEqual({ a: 1 });
});
