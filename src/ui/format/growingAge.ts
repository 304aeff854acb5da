import { createAtom } from "mobx";
import { formatAge } from "./formatAge";

const MINUTE_MS = 60_000;

let timer: ReturnType<typeof setInterval>;
const minutes = createAtom(
  "minutes",
  () => (timer = setInterval(() => minutes.reportChanged(), MINUTE_MS)),
  () => clearInterval(timer),
);

/** Formats an age in seconds. Observer views that show it render again each minute. */
export function growingAge(seconds: number): string {
  minutes.reportObserved();
  return formatAge(seconds);
}
