export const DAY_MS = 24 * 60 * 60_000;
/** Eight hours ahead all year round. */
const OFFSET_MS = 8 * 60 * 60_000;

/** The calendar day, such as "2025-12-01", so many days after the moment. */
export function chinaDay(at: number, daysLater = 0): string {
  return new Date(at + OFFSET_MS + daysLater * DAY_MS).toISOString().slice(0, 10);
}

/** Such as "2025-12". */
export const chinaMonth = (at: number): string => chinaDay(at).slice(0, 7);

/** The first moment of the same day so many months later. A day that month lacks runs over into the next. */
export function chinaMidnight(at: number, monthsLater: number): number {
  const date = new Date(at + OFFSET_MS);
  const month = date.getUTCMonth() + monthsLater;
  return Date.UTC(date.getUTCFullYear(), month, date.getUTCDate()) - OFFSET_MS;
}
