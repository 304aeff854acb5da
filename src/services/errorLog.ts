import { files } from "../platform/files";
import { maskSecrets } from "./maskSecrets";

/** In the documents folder. */
const LOG_FILE = ".zelk_logs";

/** A longer log loses its older half. */
const LONGEST_LOG_BYTES = 2 * 1024 * 1024;

const frame = "=".repeat(30);

/** Begins each report; the logs page puts its own heading in its place. */
export const REPORT_BANNER = `${frame} APP EXCEPTION ${frame}`;

/** Ends each report; the logs page splits the file here. */
export const REPORT_END = "=".repeat(70);

/** Changes wait for each other, also across tabs. */
const change = async (edit: () => Promise<void>) => navigator.locks.request(LOG_FILE, edit);

export function appendToLog(lines: readonly string[]): Promise<void> {
  const text = maskSecrets(lines.map((line) => `${line}\n`).join(""));
  return change(async () => {
    const log = (await files.documents.read(LOG_FILE)) ?? "";
    const isLong = log instanceof File && log.size > LONGEST_LOG_BYTES;
    const kept = isLong ? newerHalf(await log.text()) : log;
    await files.documents.write(LOG_FILE, new Blob([kept, text]));
  });
}

/** Masked once more: an older build may have written what this one knows to be secret. */
export async function readLog(): Promise<string> {
  const log = await files.documents.read(LOG_FILE);
  return log ? maskSecrets(await log.text()) : "";
}

export const clearLog = (): Promise<void> => change(() => files.documents.write(LOG_FILE, ""));

/** Begins with a whole line. */
export function newerHalf(log: string): string {
  const text = log.slice(log.length / 2);
  return text.slice(text.indexOf("\n") + 1);
}
