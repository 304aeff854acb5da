/** 999, 1.5千, 1.2万. */
export function formatViewCount(count: number): string {
  // 12000 gives 1.2万, while 1500 goes on to 1.5千 below.
  if (count > 9999) return `${(count / 10_000).toFixed(1)}万`;
  return count < 1000 ? String(count) : `${(count / 1000).toFixed(1)}千`;
}
