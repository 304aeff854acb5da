/** Formats a time as "01:30". Hours are counted as minutes. */
export function formatMs(milliseconds: number): string {
  const seconds = Math.max(0, Math.floor(milliseconds / 1000));
  const parts = [Math.min(999, Math.floor(seconds / 60)), seconds % 60];
  return parts.map((part) => String(part).padStart(2, "0")).join(":");
}
