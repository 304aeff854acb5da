/*
 * Checks the borders between units, where rounding matters: 99_999 is 9.9999w, which rounds to
 * 10.0 and shows as 10w.
 */
import { expect, it } from "vitest";
import { formatCount } from "./formatCount";

it.each([
  [-3, "0"],
  [9999, "9999"],
  [10_000, "1w"],
  [12_345, "1.2w"],
  [99_999, "10w"],
  [9_999_499, "999.9w"],
  [99_994_999, "9999w"],
  [99_995_000, "1亿"],
  [123_456_789, "1.2亿"],
  [1e12, "1tw"],
])("shows %i as %s", (count, text) => expect(formatCount(count)).toBe(text));
