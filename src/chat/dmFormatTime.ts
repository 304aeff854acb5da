/*
 * Shows an age below 24 hours, then month and day: 9 March gives "3-9".
 */
import { now } from "../kernel/clock";
import { growingAge } from "../ui/format/growingAge";

const DAY_SECONDS = 24 * 60 * 60;

export function dmFormatTime(time: Date | undefined): string {
  if (!time) return "";
  const age = (now() - time.getTime()) / 1000;
  return age < DAY_SECONDS ? growingAge(age) : `${time.getMonth() + 1}-${time.getDate()}`;
}
