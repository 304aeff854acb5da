import { now } from "../kernel/clock";
import type { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";

const LOOK_MS = 20_000;
/** China is eight hours ahead all year round. */
const CHINA_OFFSET_MS = 8 * 60 * 60_000;

/** Counts the days by the calendar of China. */
export const chinaDay = () => Math.floor((now() + CHINA_OFFSET_MS) / (24 * 60 * 60_000));

/** Tells of each new day in China, by whose calendar check-ins, tasks and draws are counted. */
export function onNewDay(scope: Scope, begin: () => void): void {
  let today = chinaDay();
  const look = () => {
    if (chinaDay() === today) return;
    today = chinaDay();
    begin();
  };
  scope.every(LOOK_MS, look);
  // Timers stand still while a phone sleeps.
  scope.add(appLifecycle.observe(look));
}
