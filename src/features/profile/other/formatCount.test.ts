/*
 * Pins the borders: 9999 gives "10.0k", since the decimal is chosen before rounding.
 */
import { expect, it } from "vitest";
import { formatCount } from "./formatCount";

it.each([
  [999, "999"],
  [1000, "1.0k"],
  [9999, "10.0k"],
  [10_000, "10k"],
  [999_999, "1000k"],
  [1_000_000, "1.0m"],
  [12_345_678, "12m"],
])("writes %i as %s", (count, text) => expect(formatCount(count)).toBe(text));
