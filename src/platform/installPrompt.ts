/** The browser's offer to install the app. Some browsers never make it. */
interface InstallEvent extends Event {
  prompt(): Promise<{ readonly outcome: "accepted" | "dismissed" }>;
}

let offer: InstallEvent | undefined;

function keepOffer(event: Event): void {
  // Keeps the browser from showing its own offer at a bad moment.
  event.preventDefault();
  offer = event as InstallEvent;
}

export function heedInstallOffers(): void {
  addEventListener("beforeinstallprompt", keepOffer);
}

/** "unavailable" if the browser has made no offer, or it was used. */
export type InstallAnswer = "accepted" | "dismissed" | "unavailable";

/** Call this during a tap. */
export async function askToInstall(): Promise<InstallAnswer> {
  const asked = offer;
  // Each offer can be used only once.
  offer = undefined;
  return asked ? (await asked.prompt()).outcome : "unavailable";
}
