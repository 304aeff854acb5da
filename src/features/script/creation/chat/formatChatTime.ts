import { now } from "../../../../kernel/clock";

const DAY_MS = 86_400_000;

const twoDigits = (number: number) => String(number).padStart(2, "0");
const dayOf = (time: Date) => new Date(time.getFullYear(), time.getMonth(), time.getDate());

/** "09:05", "昨天 09:05" or "3月7日 09:05". */
export function formatChatTime(time: Date, today = new Date(now())): string {
  const clock = `${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;
  // Rounded, since a day may have an hour more or less.
  const days = Math.round((dayOf(today).getTime() - dayOf(time).getTime()) / DAY_MS);
  if (days === 0) return clock;
  if (days === 1) return `昨天 ${clock}`;
  return `${time.getMonth() + 1}月${time.getDate()}日 ${clock}`;
}
