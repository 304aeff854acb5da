/**
 * Tells an age in its largest unit, rounded down, so 3599 seconds are 59 minutes. Negative ages
 * count as just now.
 */
const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

export const JUST_NOW = "刚刚";

export function formatAge(seconds: number): string {
  if (seconds < MINUTE) return JUST_NOW;
  if (seconds < HOUR) return `${Math.floor(seconds / MINUTE)}分钟前`;
  if (seconds < DAY) return `${Math.floor(seconds / HOUR)}小时前`;
  return `${Math.floor(seconds / DAY)}天前`;
}
