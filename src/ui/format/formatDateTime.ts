/** A day, with the time of day if there is one. Date parsers alone also find dates in "第 5 集". */
const ISO_TIME = /^\d{4}-\d{2}-\d{2}([T ]\d{2}:\d{2}.*)?$/;

const twoDigits = (number: number) => String(number).padStart(2, "0");

/** "2025-03-07 09:05:00" on the phone's clock, from an ISO text, milliseconds or a date; else nothing. */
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
  // A day alone would count as midnight in Greenwich.
  return new Date(parts[1] ? parts[0] : `${parts[0]}T00:00`);
}
