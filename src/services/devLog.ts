/*
 * Sends messages to the console, and errors also to the stored log through `appendToLog`.
 */
import { now } from "../kernel/clock";
import { formatDateTime } from "../ui/format/formatDateTime";
import { appendToLog } from "./errorLog";

export const devLog = {
  trace(message: string, ...details: unknown[]): void {
    console.debug(message, ...details);
  },

  error(message: string, error?: unknown): void {
    console.error(message, error);
    // An error without a stack is logged as its text, and a missing error as "null".
    const stack = error instanceof Error ? (error.stack ?? String(error)) : String(error ?? null);
    const entry = [`**${formatDateTime(new Date(now()))}** `, ` ${message} `, ` ${stack}`];
    // Goes straight to the console, since calling `error` here would try to write to the same log
    // again.
    appendToLog(entry).catch((failure) => console.warn("The log can't be written", failure));
  },
};
