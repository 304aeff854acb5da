import { files } from "../platform/files";
import { maskSecrets } from "./maskSecrets";

/** In the documents folder. */
export const LOG_FILE = ".zelk_logs";

/** A longer log loses its older half. */
const LONGEST_LOG_BYTES = 2 * 1024 * 1024;

const frame = "=".repeat(30);

/** Begins each report; the logs page puts its own heading in its place. */
export const REPORT_BANNER = `${frame} APP EXCEPTION ${frame}`;

/** Ends each report; the logs page splits the file here. */
export const REPORT_END = "=".repeat(70);

export async function appendToLog(lines: readonly string[]): Promise<void> {
  const log = await files.documents.read(LOG_FILE);
  if (log && log.size > LONGEST_LOG_BYTES)
    await files.documents.write(LOG_FILE, await newerHalf(log));
  const text = lines.map((line) => `${line}\n`).join("");
  await files.documents.append(LOG_FILE, maskSecrets(text));
}

/** Whole reports only. */
async function newerHalf(log: Blob): Promise<string> {
  const text = await log.slice(log.size / 2).text();
  const end = text.indexOf(REPORT_END);
  return end < 0 ? "" : text.slice(end + REPORT_END.length + 1);
}
