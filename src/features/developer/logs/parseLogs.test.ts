/*
 * Pins how a raw log becomes entries and which part of a long log is kept.
 */
import { expect, it } from "vitest";
import { newerHalf, REPORT_BANNER, REPORT_END } from "../../../services/errorLog";
import { parseLogs } from "./parseLogs";

const report = (error: string, date: string) =>
  `${REPORT_BANNER}\nCrash occurred on ${date}\n\n---------- ERROR ----------\n${error}\n\n------- CUSTOM INFO -------\n${REPORT_END}\n`;

it("splits the log into reports, the newest first", () => {
  // The lines before report A land in its body, since only the end marker separates entries.
  // "neulich" cannot be read as a date, so B has none, yet its date line still leaves the body.
  const log = `**2025-01-01 08:00:00** \n 支付失败 \n${report("A", "2025-01-31 09:05:07.123000")}${report("B", "neulich")}`;
  expect(parseLogs(log)).toEqual([
    { date: undefined, body: "***** 错误日志 *****\n---------- 错误信息 ----------\nB" },
    {
      date: "2025-01-31 09:05:07.000",
      body: "**2025-01-01 08:00:00** \n 支付失败 \n***** 错误日志 *****\n---------- 错误信息 ----------\nA",
    },
  ]);
});

it.each(["", "\n", ` \n${REPORT_END}\n`])("finds nothing in %j", (log) =>
  expect(parseLogs(log)).toEqual([]),
);

it("shortens a long log by its oldest lines, even in the middle of a report", () => {
  // Just the last line remains, 8 of 26 characters: the cut keeps whole lines and may keep less
  // than half.
  expect(newerHalf("älteste\nalte\nneue\nneueste\n")).toBe("neueste\n");
});
