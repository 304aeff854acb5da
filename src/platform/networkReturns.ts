import { Scope } from "../kernel/Scope";
import { probeNetworkReachable } from "./probeNetworkReachable";

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 4000;

export async function networkReturns(
  signal: AbortSignal,
  firstPause = FIRST_PAUSE_MS,
): Promise<void> {
  for (let pause = firstPause; !signal.aborted; pause = Math.min(pause * 2, LONGEST_PAUSE_MS)) {
    await backOnline(pause);
    if (await probeNetworkReachable()) return;
  }
}

/** Waits for the browser to report that it is online, but not too long, since that report isn't reliable. */
async function backOnline(longest: number): Promise<void> {
  const waiting = new Scope();
  await new Promise<void>((resolve) => {
    waiting.after(longest, resolve);
    globalThis.window?.addEventListener("online", () => resolve(), { signal: waiting.signal });
  });
  waiting.end();
}
