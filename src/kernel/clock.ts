/** By how much the server's clock is ahead of the phone's. */
let aheadMs = 0;

const SECOND_MS = 1000;

/**
 * The server's time, as far as the phone has heard of it: clocks of phones can be wrong. Whatever decides or
 * tells something by the time takes it from here.
 */
export const now = (): number => Date.now() + aheadMs;

/**
 * To be called as a question leaves for a server. Gives what takes up the time that the answer names, in whole
 * seconds.
 */
export function askForTime(): (answeredAt: number) => void {
  const askedAt = Date.now();
  return (answeredAt) => {
    if (!Number.isFinite(answeredAt)) return;
    const [least, most] = [answeredAt - Date.now(), answeredAt + SECOND_MS - askedAt];
    aheadMs = Math.min(Math.max(aheadMs, least), most);
  };
}

/** Whether what was noted at `time` is no older than that. What claims to be from the future isn't trusted. */
export function isFresh(time: number, longestMs: number): boolean {
  const age = now() - time;
  return age >= 0 && age <= longestMs;
}
