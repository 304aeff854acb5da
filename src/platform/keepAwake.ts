/** The screen stays on until the returned function is called or the page is hidden. A browser may refuse. */
export function keepAwake(): () => void {
  const lock = navigator.wakeLock?.request("screen").catch(() => undefined);
  return () => void lock?.then((held) => held?.release());
}
