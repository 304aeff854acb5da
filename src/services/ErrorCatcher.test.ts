/*
 * Checks the report through an `append` that gathers the written texts, and the toasts through an
 * `EventTarget` that stands in for the window. `console.error` is silenced because `report` prints
 * each error it doesn't drop.
 */
import { expect, it, vi } from "vitest";
import { NetworkError } from "../api/ApiError";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { LocalFileError } from "../upload/LocalFileError";
import { ErrorCatcher } from "./ErrorCatcher";
import { REPORT_BANNER, REPORT_END } from "./errorLog";

it("writes a report that the logs page can take apart, and not the same error twice within 3 s", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  vi.stubGlobal("navigator", { userAgent: "Test" });
  const reports: string[] = [];
  const catcher = new ErrorCatcher(async (lines) => void reports.push(lines.join("\n")));
  const start = new Date(2025, 0, 31, 9, 5, 7, 123);
  // The call at 1000 ms repeats the text within 3000 ms and is dropped. At 4001 ms the first
  // report is older than that, so two reports remain.
  for (const later of [0, 1000, 4001])
    await catcher.report(new Error("白屏"), new Date(start.getTime() + later));

  expect(reports).toHaveLength(2);
  expect(REPORT_BANNER).toHaveLength(75);
  expect(reports[0]?.startsWith(REPORT_BANNER)).toBe(true);
  // Month 0 is January, and the 123 ms are filled up with zeros to six digits.
  expect(reports[0]).toContain("\nCrash occurred on 2025-01-31 09:05:07.123000\n\n------- DEVICE");
  expect(reports[0]).toContain("\n---------- ERROR ----------\nError: 白屏\n");
  expect(reports[0]?.endsWith(`\n${REPORT_END}`)).toBe(true);
});

it("shows a message for uncaught errors of calls and files, and for no others", () => {
  vi.spyOn(console, "error").mockReturnValue();
  const tell = vi.spyOn(CustomSnackBar, "showCenterToast").mockReturnValue();
  const page = new EventTarget();
  new ErrorCatcher(async () => {}).install(page as Window);
  const failures = [
    new NetworkError("无法连接服务器"),
    new LocalFileError("The file could not be read"),
    new TypeError("is not a function"),
  ];
  for (const reason of failures)
    page.dispatchEvent(Object.assign(new Event("unhandledrejection"), { reason }));
  // The network error shows its own text, the file error the general one, and the `TypeError`
  // none.
  expect(tell.mock.calls).toEqual([["无法连接服务器"], ["操作失败，请稍后重试"]]);
});
