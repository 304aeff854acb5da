import { formatFollowFeedTime } from "../../ui/format/formatFollowFeedTime";

const WEEK_MS = 7 * 24 * 60 * 60_000;

/** How long ago a message came; from a week on its day, such as "3-5". */
export function formatMessageTime(time?: Date): string {
  if (!time || time.getTime() < 1000) return "";
  if (Date.now() - time.getTime() < WEEK_MS) return formatFollowFeedTime(time);
  return `${time.getMonth() + 1}-${time.getDate()}`;
}
