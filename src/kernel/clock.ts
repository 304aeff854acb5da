/** By how much the server's clock is ahead of the phone's. */
let aheadMs = 0;

const SECOND_MS = 1000;

/** An estimate of the server's time, since a phone's clock can be wrong. */
export const now = (): number => Date.now() + aheadMs;

/** Call this when a request is sent, and pass the time in the server's answer to the returned function. */
export function askForTime(): (answeredAt: number) => void {
  const askedAt = Date.now();
  return (answeredAt) => {
    if (!Number.isFinite(answeredAt)) return;
    const [least, most] = [answeredAt - Date.now(), answeredAt + SECOND_MS - askedAt];
    aheadMs = Math.min(Math.max(aheadMs, least), most);
  };
}

export function isFresh(time: number, longestMs: number): boolean {
  const age = now() - time;
  return age >= 0 && age <= longestMs;
}
