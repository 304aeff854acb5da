import { createAtom } from "mobx";
import { formatAge } from "./formatAge";

const MINUTE_MS = 60_000;

let timer: ReturnType<typeof setInterval>;
const minutes = createAtom(
  "minutes",
  () => (timer = setInterval(() => minutes.reportChanged(), MINUTE_MS)),
  () => clearInterval(timer),
);

/** Observer views that call this render again each minute. */
export function growingAge(seconds: number): string {
  minutes.reportObserved();
  return formatAge(seconds);
}
