/** Points can be spent, so they are never rounded up. */
export const formatPoints = (points: number) =>
  points < 10_000 ? String(points) : `${Math.floor(points / 1000)}K`;
