/*
 * Words a message's time as an age while it is under seven days old, and as dmFormatTime gives it
 * from then on.
 */
import { dmFormatTime } from "../../chat/dmFormatTime";
import { now } from "../../kernel/clock";
import { growingAge } from "../../ui/format/growingAge";

const WEEK_SECONDS = 7 * 24 * 60 * 60;

export function formatMessageTime(time?: Date): string {
  // Times before the first full second of 1970 count as missing.
  if (!time || time.getTime() < 1000) return "";
  const age = (now() - time.getTime()) / 1000;
  return age < WEEK_SECONDS ? growingAge(age) : dmFormatTime(time);
}
