/*
 * Splits seconds into a clock time, without hours if there are none.
 */
import { twoDigits } from "./twoDigits";

/** Formats whole seconds as 0:07, 59:59 or 1:02:03. */
export function formatDuration(seconds: number): string {
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60];
  const tail = `${minutes}:${twoDigits(seconds % 60)}`;
  // Behind hours, the minutes need two digits: 3723 has the tail 2:03, which becomes 1:02:03.
  return hours > 0 ? `${hours}:${tail.padStart(5, "0")}` : tail;
}
