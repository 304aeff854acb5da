const TEN_THOUSAND = 10_000;

/** As the header writes what a person has: 9999, 1.2w, 2w. */
export function formatCount(count: number): string {
  if (count < TEN_THOUSAND) return String(count);
  const value = count / TEN_THOUSAND;
  return `${Number.isInteger(value) ? value : value.toFixed(1)}w`;
}

/** Points can be spent, so they are never rounded up. */
export const formatPoints = (points: number) =>
  points < TEN_THOUSAND ? String(points) : `${Math.floor(points / 1000)}K`;
