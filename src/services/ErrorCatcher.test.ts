import { expect, it, vi } from "vitest";
import { ErrorCatcher } from "./ErrorCatcher";
import { REPORT_BANNER, REPORT_END } from "./errorLog";

it("writes a report that the logs page can take apart, and not the same error twice within 3 s", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  vi.stubGlobal("navigator", { userAgent: "Test" });
  const reports: string[] = [];
  const catcher = new ErrorCatcher(async (lines) => void reports.push(lines.join("\n")));
  const start = new Date(2025, 0, 31, 9, 5, 7, 123);
  for (const later of [0, 1000, 4001])
    await catcher.report(new Error("白屏"), new Date(start.getTime() + later));

  expect(reports).toHaveLength(2);
  expect(REPORT_BANNER).toHaveLength(75);
  expect(reports[0]?.startsWith(REPORT_BANNER)).toBe(true);
  expect(reports[0]).toContain("\nCrash occurred on 2025-01-31 09:05:07.123000\n\n------- DEVICE");
  expect(reports[0]).toContain("\n---------- ERROR ----------\nError: 白屏\n");
  expect(reports[0]?.endsWith(`\n${REPORT_END}`)).toBe(true);
});
