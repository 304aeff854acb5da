/** Formats counts as 999, 1.5K, 12K or 1.0M. */
export function formatThousands(count: number): string {
  if (count >= 1e6) return `${short(count / 1e6)}M`;
  return count < 1000 ? String(count) : `${short(count / 1000)}K`;
}

const short = (value: number) => value.toFixed(value < 10 ? 1 : 0);
