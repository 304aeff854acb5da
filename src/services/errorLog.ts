import { files } from "../platform/files";
import { maskSecrets } from "./maskSecrets";

const LOG_FILE = "/documents/.zelk_logs";

/** A log that is longer loses its older half. */
const LONGEST_LOG_BYTES = 2 * 1024 * 1024;

const frame = "=".repeat(30);

/** The first line of each report. The logs page shows a heading of its own instead. */
export const REPORT_BANNER = `${frame} APP EXCEPTION ${frame}`;

/** The last line of each report. The logs page splits the file at this line. */
export const REPORT_END = "=".repeat(70);

const change = async (edit: () => Promise<void>) => navigator.locks.request(LOG_FILE, edit);

export function appendToLog(lines: readonly string[]): Promise<void> {
  const text = maskSecrets(lines.map((line) => `${line}\n`).join(""));
  return change(async () => {
    const log = (await files.read(LOG_FILE)) ?? "";
    const isLong = log instanceof File && log.size > LONGEST_LOG_BYTES;
    const kept = isLong ? newerHalf(await log.text()) : log;
    await files.write(LOG_FILE, new Blob([kept, text]));
  });
}

/** Masks secrets once more: an older version of the app may have logged some that it didn't recognise. */
export async function readLog(): Promise<string> {
  const log = await files.read(LOG_FILE);
  return log ? maskSecrets(await log.text()) : "";
}

export const clearLog = (): Promise<void> => change(() => files.write(LOG_FILE, ""));

export function newerHalf(log: string): string {
  const text = log.slice(log.length / 2);
  return text.slice(text.indexOf("\n") + 1);
}
