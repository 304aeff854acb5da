/*
 * Checks rounding at the borders: 9999 gives 10.0K, since 9.999 is below 10 and so keeps a
 * decimal.
 */
import { expect, it } from "vitest";
import { formatThousands } from "./formatThousands";

it.each([
  [999, "999"],
  [1000, "1.0K"],
  [9999, "10.0K"],
  [10_000, "10K"],
  [999_999, "1000K"],
  [1_000_000, "1.0M"],
  [12_345_678, "12M"],
])("writes %i as %s", (count, text) => expect(formatThousands(count)).toBe(text));
