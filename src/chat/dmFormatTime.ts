import { now } from "../kernel/clock";
import { growingAge } from "../ui/format/growingAge";

const DAY_SECONDS = 24 * 60 * 60;

/** Tells how long ago a message was written. After a day it gives the date instead, such as "3-5". */
export function dmFormatTime(time: Date | undefined): string {
  if (!time) return "";
  const age = (now() - time.getTime()) / 1000;
  return age < DAY_SECONDS ? growingAge(age) : `${time.getMonth() + 1}-${time.getDate()}`;
}
