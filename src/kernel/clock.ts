/** By how much the server's clock is ahead of the phone's. */
let aheadMs = 0;

const SECOND_MS = 1000;

/**
 * The server's time, estimated from its last answers, since a phone's clock can be wrong. Use it instead of
 * `Date.now()` for all that depends on the date.
 */
export const now = (): number => Date.now() + aheadMs;

/**
 * To be called when a request is sent. Pass the time in its answer, which the server gives in whole seconds,
 * to the returned function.
 */
export function askForTime(): (answeredAt: number) => void {
  const askedAt = Date.now();
  return (answeredAt) => {
    if (!Number.isFinite(answeredAt)) return;
    const [least, most] = [answeredAt - Date.now(), answeredAt + SECOND_MS - askedAt];
    aheadMs = Math.min(Math.max(aheadMs, least), most);
  };
}

/** Whether `time` is at most `longestMs` ago. A time in the future doesn't count as fresh. */
export function isFresh(time: number, longestMs: number): boolean {
  const age = now() - time;
  return age >= 0 && age <= longestMs;
}
