/** What is left of a video, given in seconds: 0:07, 2:05, 1:01:00. */
export function formatRemaining(rest: number): string {
  const seconds = Math.max(0, Math.floor(rest));
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60];
  const start = hours > 0 ? `${hours}:${two(minutes)}` : minutes;
  return `${start}:${two(seconds % 60)}`;
}

const two = (value: number) => String(value).padStart(2, "0");
