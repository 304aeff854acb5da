/*
 * Checks that texts, numbers and dates give the same local time, and that other values give an
 * empty text.
 */
import { expect, it } from "vitest";
import { formatDateTime } from "./formatDateTime";

/**
 * Months count from 0, so this is March.
 */
const NINE = new Date(2025, 2, 7, 9, 5);
const TEXT = "2025-03-07 09:05:00";

it.each([
  ["2025-03-07T09:05:00", TEXT],
  ["2025-03-07 09:05", TEXT],
  ["2025-03-07", "2025-03-07 00:00:00"],
  [NINE.toISOString(), TEXT],
  [NINE.getTime() + 0.9, TEXT],
  [NINE, TEXT],
  ["第 5 集", ""],
  ["2025-13-41 09:05", ""],
  [true, ""],
  [undefined, ""],
])("shows %s as %j", (value, text) => expect(formatDateTime(value)).toBe(text));
