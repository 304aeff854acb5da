/** As the video feed writes its counts: 999, 1.2k, 3.4w. */
export function formatCount(count: number): string {
  if (count < 1000) return String(Math.max(0, count));
  return count < 10_000 ? `${tenths(count / 1000)}k` : `${tenths(count / 10_000)}w`;
}

/** Cut off, since 9999 are not yet 10k. */
const tenths = (value: number) => (Math.floor(value * 10) / 10).toFixed(1);
