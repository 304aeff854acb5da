/*
 * Gathers retries and runs them together once the server answers. One watch serves all that wait:
 * the first retry begins it, and it stops when the last is cancelled or all are run.
 */
import { now } from "../kernel/clock";
import { networkReturns } from "./networkReturns";

const FIRST_PAUSE_MS = 3000;
const LONGEST_PAUSE_MS = 60_000;

type Retry = () => void;

const waiting = new Set<Retry>();
let watch: AbortController | undefined;
let pause = FIRST_PAUSE_MS;
let lastReturn = -Infinity;

/**
 * Calls `retry` once the app's own server answers again. If retries go on failing, the pauses between them
 * grow.
 */
export function onServersReturn(retry: Retry): () => void {
  waiting.add(retry);
  if (!watch) void begin();
  return () => {
    waiting.delete(retry);
    if (waiting.size === 0) stop();
  };
}

async function begin(): Promise<void> {
  const own = (watch = new AbortController());
  const isCalm = now() - lastReturn > LONGEST_PAUSE_MS;
  // A retry that comes back within a minute of the last return doubles the pause: 3 s, 6 s, 12 s,
  // up to 60 s.
  pause = isCalm ? FIRST_PAUSE_MS : Math.min(pause * 2, LONGEST_PAUSE_MS);
  await networkReturns(own.signal, pause);
  // `networkReturns` also ends normally when it is aborted, and a stopped watch must not run newer
  // retries.
  if (own.signal.aborted) return;
  lastReturn = now();
  // Emptied and stopped before the retries run, since a retry that registers again must begin a
  // new watch.
  const retries = [...waiting];
  waiting.clear();
  stop();
  for (const retry of retries) retry();
}

function stop(): void {
  watch?.abort();
  watch = undefined;
}
