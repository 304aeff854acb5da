import { files } from "../platform/files";

/** In the documents folder. */
export const LOG_FILE = ".zelk_logs";

const frame = "=".repeat(30);

/** Begins each report; the logs page puts its own heading in its place. */
export const REPORT_BANNER = `${frame} APP EXCEPTION ${frame}`;

/** Ends each report; the logs page splits the file here. */
export const REPORT_END = "=".repeat(70);

export function appendToLog(lines: readonly string[]): Promise<void> {
  return files.documents.append(LOG_FILE, lines.map((line) => `${line}\n`).join(""));
}
