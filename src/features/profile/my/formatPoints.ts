/** Rounds down, never up, since points can be spent. */
export const formatPoints = (points: number) =>
  points < 10_000 ? String(points) : `${Math.floor(points / 1000)}K`;
