export const DAY_MS = 24 * 60 * 60_000;
/** China is eight hours ahead of UTC all year round. */
const OFFSET_MS = 8 * 60 * 60_000;

/** The calendar day in China, such as "2025-12-01", `daysLater` days after the given time. */
export function chinaDay(at: number, daysLater = 0): string {
  return new Date(at + OFFSET_MS + daysLater * DAY_MS).toISOString().slice(0, 10);
}

export const chinaMonth = (at: number): string => chinaDay(at).slice(0, 7);

/** A day that the month lacks, such as 31 April, becomes one of the next month. */
export function chinaMidnight(at: number, monthsLater: number): number {
  const date = new Date(at + OFFSET_MS);
  const month = date.getUTCMonth() + monthsLater;
  return Date.UTC(date.getUTCFullYear(), month, date.getUTCDate()) - OFFSET_MS;
}
