/** By then the first page has what it needs from the network. */
const DELAY_MS = 1000;

/** Lets the service worker keep the app and its pictures. While developing there is none. */
export function keepForOffline(): void {
  if (!import.meta.env.PROD || !("serviceWorker" in navigator)) return;
  setTimeout(() => void navigator.serviceWorker.register("/sw.js").catch(() => {}), DELAY_MS);
}
