/*
 * Checks the wording of ages at the borders between units, and the dates that follow after a week.
 * The clock is held at noon, so that the results don't depend on the day of the run.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { formatCirclePostDisplayTime, formatFollowFeedTime } from "./formatFollowFeedTime";

const NOW = new Date(2026, 5, 15, 12);

beforeEach(() => void vi.useFakeTimers({ now: NOW }));
afterEach(() => void vi.useRealTimers());

// Exactly seven days still count as an age. One second more gives the date.
it.each([
  [-10, "刚刚"],
  [59, "刚刚"],
  [60, "1分钟前"],
  [3599, "59分钟前"],
  [3600, "1小时前"],
  [86_399, "23小时前"],
  [86_400, "1天前"],
  [604_800, "7天前"],
  [604_801, "06-08"],
])("after %i seconds says %j", (seconds, text) =>
  expect(formatFollowFeedTime(new Date(NOW.getTime() - seconds * 1000))).toBe(text),
);

// The year shows if it isn't the clock's.
it.each([
  [new Date(2026, 2, 7), "03-07"],
  [new Date(2024, 11, 31), "2024-12-31"],
])("names the day of %s", (time, text) => expect(formatFollowFeedTime(time)).toBe(text));

it("always shows a time on a circle post", () =>
  expect(formatCirclePostDisplayTime()).toBe("刚刚"));
