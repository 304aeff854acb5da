/*
 * Writes errors that nobody caught to the log as text reports, and shows a toast for rejections
 * that concern people. `install` passes the window's events to `report`, which drops repeats,
 * prints the error and hands the finished lines to `append`. The toast doesn't depend on the check
 * for repeats, so a call that fails twice in a row shows its message twice but is logged once.
 */
import { ApiError, messageOf } from "../api/ApiError";
import { now } from "../kernel/clock";
import { deviceParameters } from "../platform/deviceParameters";
import { packageInfo } from "../platform/packageInfo";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { formatDateTime } from "../ui/format/formatDateTime";
import { LocalFileError } from "../upload/LocalFileError";
import { appendToLog, REPORT_BANNER, REPORT_END } from "./errorLog";

const REPEAT_WINDOW_MS = 3000;

export class ErrorCatcher {
  /**
   * Maps an error's text to the time in ms at which it was last reported.
   */
  private readonly lastSeen = new Map<string, number>();

  constructor(private readonly append: (lines: readonly string[]) => Promise<void> = appendToLog) {}

  install(target: Window): void {
    // Some error events carry no error object. The message is reported then, without a stack.
    target.addEventListener("error", (event) => void this.report(event.error ?? event.message));
    target.addEventListener("unhandledrejection", ({ reason }) => {
      void this.report(reason);
      const isForPeople = reason instanceof ApiError || reason instanceof LocalFileError;
      const text = messageOf(reason, isForPeople ? "操作失败，请稍后重试" : "");
      if (text) CustomSnackBar.showCenterToast(text);
    });
  }

  async report(error: unknown, date = new Date(now())): Promise<void> {
    const text = String(error);
    if (this.isRepeated(text, date.getTime())) return;
    console.error(error);
    // `install` doesn't await this method. If a failure to write escaped, it would itself become
    // an unhandled rejection and be reported in turn.
    try {
      const stack = error instanceof Error ? (error.stack ?? "") : "";
      await this.append(await reportLines(text, stack, date));
    } catch (failure) {
      console.warn("The error report could not be written", failure);
    }
  }

  private isRepeated(text: string, time: number): boolean {
    const before = this.lastSeen.get(text);
    // Old entries are removed so that the map doesn't grow with each new text. `before` was read
    // earlier, so it needs its own check below.
    for (const [seen, at] of this.lastSeen)
      if (time - at > REPEAT_WINDOW_MS) this.lastSeen.delete(seen);
    // A repeat doesn't renew the stored time: an error that comes every second from 0 on is
    // dropped up to 3000 ms and reported again at 4000 ms.
    if (before !== undefined && time - before <= REPEAT_WINDOW_MS) return true;
    this.lastSeen.set(text, time);
    return false;
  }
}

async function reportLines(text: string, stack: string, date: Date): Promise<string[]> {
  const { version, appName, buildNumber, packageName } = packageInfo;
  const app = { environment: "release", version, appName, buildNumber, packageName };
  return [
    REPORT_BANNER,
    `Crash occurred on ${timestamp(date)}`,
    "",
    "------- DEVICE INFO -------",
    ...parameterLines(await deviceParameters()),
    "",
    "------- APP INFO -------",
    ...parameterLines(app),
    "",
    "---------- ERROR ----------",
    text,
    "",
    "------- STACK TRACE -------",
    stack,
    "------- CUSTOM INFO -------",
    REPORT_END,
  ];
}

const parameterLines = (parameters: Record<string, string>) =>
  Object.entries(parameters).map(([name, value]) => `${name}: ${value}`);

/** Local time, as in "2025-01-31 09:05:07.123000"; `Date` has no microseconds. */
const timestamp = (time: Date) =>
  `${formatDateTime(time)}.${String(time.getMilliseconds()).padStart(3, "0")}000`;

export const errorCatcher = new ErrorCatcher();
