/** Rounds down, so that nobody sees more points than they have. */
export const formatPoints = (points: number) =>
  points < 10_000 ? String(points) : `${Math.floor(points / 1000)}K`;
