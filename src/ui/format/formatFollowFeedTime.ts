import { formatMonthAndDay } from "./formatDateTime";

const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
const WEEK = 7 * DAY;

const JUST_NOW = "刚刚";

/**
 * How long ago a post appeared, or its day after a week; nothing when neither is known.
 * `elapsedSeconds` comes from the server and goes before the phone's own clock.
 */
export function formatFollowFeedTime(time?: Date, elapsedSeconds?: number): string {
  const elapsed = elapsedSeconds ?? (time && Math.trunc((Date.now() - time.getTime()) / 1000));
  if (elapsed === undefined) return "";

  if (elapsed < MINUTE) return JUST_NOW;
  if (elapsed < HOUR) return `${Math.floor(elapsed / MINUTE)}分钟前`;
  if (elapsed < DAY) return `${Math.floor(elapsed / HOUR)}小时前`;
  if (elapsed <= WEEK) return `${Math.floor(elapsed / DAY)}天前`;
  return time ? formatDay(time) : "";
}

export function formatCirclePostDisplayTime(time?: Date): string {
  return formatFollowFeedTime(time) || JUST_NOW;
}

function formatDay(time: Date): string {
  const day = formatMonthAndDay(time);
  const isThisYear = time.getFullYear() === new Date().getFullYear();
  return isThisYear ? day : `${time.getFullYear()}-${day}`;
}
