/*
 * Cuts the raw error log at its end markers into entries, the newest first. Titles are translated
 * before a piece is split into lines, and the date line is then taken out of the body and
 * formatted separately.
 */
import { S } from "../../../i18n/S";
import { REPORT_BANNER, REPORT_END } from "../../../services/errorLog";
import { formatDateTime } from "../../../ui/format/formatDateTime";

export interface LogEntry {
  readonly date: string | undefined;
  readonly body: string;
}

const DATE_LINE = "Crash occurred on";

export function parseLogs(log: string): LogEntry[] {
  return log
    .split(REPORT_END)
    .map((report) => readEntry(translateTitles(report)))
    .filter(({ date, body }) => date || body)
    .toReversed();
}

function readEntry(report: string): LogEntry {
  const lines = report.split("\n").filter((line) => line.trim());
  // If a piece has several date lines, the last one counts, and none of them stays in the body.
  const dateLine = lines.findLast((line) => line.startsWith(DATE_LINE));
  return {
    date: dateLine && dateIn(dateLine),
    body: lines.filter((line) => !line.startsWith(DATE_LINE)).join("\n"),
  };
}

function dateIn(line: string): string | undefined {
  // The fraction is replaced by zeros: "2025-01-31 09:05:07.123000" becomes "2025-01-31
  // 09:05:07.000".
  const [time = ""] = line.slice(DATE_LINE.length).split(".");
  const text = formatDateTime(time);
  return text ? `${text}.000` : undefined;
}

function translateTitles(report: string): string {
  // The removed title leaves an empty line, which readEntry drops.
  return report
    .replaceAll(REPORT_BANNER, `***** ${S.errorLogs} *****`)
    .replaceAll("DEVICE INFO", S.deviceInfo)
    .replaceAll("APP INFO", S.appInfo)
    .replaceAll("ERROR", S.errorMessage)
    .replaceAll("STACK TRACE", S.stackTrace)
    .replaceAll("------- CUSTOM INFO -------", "");
}
