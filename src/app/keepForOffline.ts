import { bestEffort } from "../kernel/bestEffort";
import type { SeenPicture } from "../media/SeenPicture";

/** By this time, the first page has loaded its data. */
const DELAY_MS = 1000;

/** Registers the service worker, which caches the app and its pictures. `npm run dev` has no service worker. */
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

/** The worker can check pictures from the app's own server itself. */
const isElsewhere = (address: string) =>
  address.startsWith("http") && !address.startsWith(`${location.origin}/`);
