import { twoDigits } from "./twoDigits";

/** A date, with or without a time. `Date` alone would also find a date in "标题 5". */
const ISO_TIME = /^\d{4}-\d{2}-\d{2}([T ]\d{2}:\d{2}.*)?$/;

/**
 * Formats an ISO text, milliseconds or a `Date` as "2025-03-07 09:05:00" in local time. Gives "" for anything
 * else.
 */
export function formatDateTime(value: unknown): string {
  const time = readTime(value);
  if (!time || Number.isNaN(time.getTime())) return "";
  const clock = [time.getHours(), time.getMinutes(), time.getSeconds()].map(twoDigits).join(":");
  return `${time.getFullYear()}-${formatMonthAndDay(time)} ${clock}`;
}

export function formatMonthAndDay(time: Date): string {
  return `${twoDigits(time.getMonth() + 1)}-${twoDigits(time.getDate())}`;
}

function readTime(value: unknown): Date | undefined {
  if (value instanceof Date) return value;
  if (typeof value === "number") return new Date(value);
  const parts = typeof value === "string" && ISO_TIME.exec(value.trim());
  if (!parts) return undefined;
  // Adds a time, since a date without one would count as midnight UTC.
  return new Date(parts[1] ? parts[0] : `${parts[0]}T00:00`);
}
