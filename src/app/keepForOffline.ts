import { bestEffort } from "../kernel/bestEffort";
import type { SeenPicture } from "../media/SeenPicture";

/** Leaves the page time to load its data. */
const DELAY_MS = 1000;

export function keepForOffline(): void {
  if (!import.meta.env.PROD || !("serviceWorker" in navigator)) return;
  setTimeout(() => bestEffort(navigator.serviceWorker.register("/sw.js")), DELAY_MS);
  // These events don't bubble, but reach the document in the capture phase.
  for (const type of ["load", "error"]) document.addEventListener(type, tellWorker, true);
}

function tellWorker({ type, target }: Event): void {
  if (!(target instanceof HTMLImageElement)) return;
  const seen: SeenPicture = { address: target.currentSrc, isPicture: type === "load" };
  if (isElsewhere(seen.address)) navigator.serviceWorker.controller?.postMessage(seen);
}

const isElsewhere = (address: string) =>
  address.startsWith("http") && !address.startsWith(`${location.origin}/`);
