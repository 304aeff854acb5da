/** Keeps the screen on until the returned function is called. A browser that refuses lets it go dark. */
export function keepAwake(): () => void {
  const lock = navigator.wakeLock?.request("screen").catch(() => undefined);
  return () => void lock?.then((held) => held?.release());
}
