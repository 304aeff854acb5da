import { now } from "../../kernel/clock";
import { JUST_NOW } from "./formatAge";
import { growingAge } from "./growingAge";
import { formatMonthAndDay } from "./formatDateTime";

const WEEK_SECONDS = 7 * 24 * 60 * 60;

/**
 * Tells how long ago a post or comment appeared, or its date after a week. Gives "" if the time isn't known.
 */
export function formatFollowFeedTime(time?: Date): string {
  if (!time) return "";
  const elapsed = Math.trunc((now() - time.getTime()) / 1000);
  return elapsed <= WEEK_SECONDS ? growingAge(elapsed) : formatDay(time);
}

export function formatCirclePostDisplayTime(time?: Date): string {
  return formatFollowFeedTime(time) || JUST_NOW;
}

function formatDay(time: Date): string {
  const day = formatMonthAndDay(time);
  const isThisYear = time.getFullYear() === new Date(now()).getFullYear();
  return isThisYear ? day : `${time.getFullYear()}-${day}`;
}
