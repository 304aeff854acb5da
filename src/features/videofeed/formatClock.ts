import { twoDigits } from "../../ui/format/twoDigits";

/** Formats a time as "01:30". Hours are counted as minutes. */
export function formatClock(time: number): string {
  const seconds = Math.max(0, Math.floor(time));
  return [Math.min(999, Math.floor(seconds / 60)), seconds % 60].map(twoDigits).join(":");
}
