import { bestEffort } from "../kernel/bestEffort";
import type { SeenPicture } from "../media/SeenPicture";

/** By then the first page has what it needs from the network. */
const DELAY_MS = 1000;

/** Lets the service worker keep the app and its pictures. While developing there is none. */
export function keepForOffline(): void {
  if (!import.meta.env.PROD || !("serviceWorker" in navigator)) return;
  setTimeout(() => bestEffort(navigator.serviceWorker.register("/sw.js")), DELAY_MS);
  // These events don't rise from their element, but can be met on their way down to it.
  for (const type of ["load", "error"]) document.addEventListener(type, tellWorker, true);
}

function tellWorker({ type, target }: Event): void {
  if (!(target instanceof HTMLImageElement)) return;
  const seen: SeenPicture = { address: target.currentSrc, isPicture: type === "load" };
  if (isElsewhere(seen.address)) navigator.serviceWorker.controller?.postMessage(seen);
}

/** The worker can look into the app's own pictures. */
const isElsewhere = (address: string) =>
  address.startsWith("http") && !address.startsWith(`${location.origin}/`);
