import { createAtom } from "mobx";

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;

let timer: ReturnType<typeof setInterval>;
/** Views that show a time are drawn again as it grows old. */
const minutes = createAtom(
  "minutes",
  () => (timer = setInterval(() => minutes.reportChanged(), MINUTE_MS)),
  () => clearInterval(timer),
);

/** How long ago something was written; from a day on, its date. */
export function dmFormatTime(time: Date | undefined): string {
  if (!time) return "";
  minutes.reportObserved();
  const age = Date.now() - time.getTime();
  if (age < MINUTE_MS) return "刚刚";
  if (age < HOUR_MS) return `${Math.floor(age / MINUTE_MS)}分钟前`;
  if (age < DAY_MS) return `${Math.floor(age / HOUR_MS)}小时前`;
  return `${time.getMonth() + 1}-${time.getDate()}`;
}
