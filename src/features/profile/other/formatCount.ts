const THOUSAND = 1000;
const MILLION = THOUSAND * THOUSAND;

/** A number as people's pages write it: 999, 1.0k, 10k, 1.0m. */
export function formatCount(count: number): string {
  if (count < THOUSAND) return String(count);
  return count < MILLION ? `${short(count / THOUSAND)}k` : `${short(count / MILLION)}m`;
}

const short = (value: number) => value.toFixed(value < 10 ? 1 : 0);
