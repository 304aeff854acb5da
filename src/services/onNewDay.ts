import { now } from "../kernel/clock";
import type { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";

const LOOK_MS = 20_000;
/** China is eight hours ahead of UTC all year round. */
const CHINA_OFFSET_MS = 8 * 60 * 60_000;

export const chinaDay = () => Math.floor((now() + CHINA_OFFSET_MS) / (24 * 60 * 60_000));

/** Calls `begin` on each new day in China, when check-ins, tasks and lottery draws start anew. */
export function onNewDay(scope: Scope, begin: () => void): void {
  let today = chinaDay();
  const look = () => {
    if (chinaDay() === today) return;
    today = chinaDay();
    begin();
  };
  scope.every(LOOK_MS, look);
  // Looks again when the app comes back, since timers stand still while a phone sleeps.
  scope.add(appLifecycle.observe(look));
}
