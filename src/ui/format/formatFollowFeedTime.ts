import { JUST_NOW } from "./formatAge";
import { growingAge } from "./growingAge";
import { formatMonthAndDay } from "./formatDateTime";

const WEEK_SECONDS = 7 * 24 * 60 * 60;

/**
 * How long ago a post appeared, or its day after a week; nothing when neither is known.
 * `elapsedSeconds` comes from the server and goes before the phone's own clock.
 */
export function formatFollowFeedTime(time?: Date, elapsedSeconds?: number): string {
  const elapsed = elapsedSeconds ?? (time && Math.trunc((Date.now() - time.getTime()) / 1000));
  if (elapsed === undefined) return "";
  if (elapsed <= WEEK_SECONDS) return growingAge(elapsed);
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
