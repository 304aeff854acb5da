/** Not in every browser, and in those that have it only once they think the person cares. */
interface InstallEvent extends Event {
  prompt(): Promise<{ readonly outcome: "accepted" | "dismissed" }>;
}

let offer: InstallEvent | undefined;

function keepOffer(event: Event): void {
  // The browser's own bar would ask in the middle of looking.
  event.preventDefault();
  offer = event as InstallEvent;
}

/** From now on the browser's offer to install the app waits for `askToInstall`. */
export function heedInstallOffers(): void {
  addEventListener("beforeinstallprompt", keepOffer);
}

/** "unavailable" where only the browser's own menu installs. */
export type InstallAnswer = "accepted" | "dismissed" | "unavailable";

/** Has the browser ask whether to put the app on the home screen. For a tap. */
export async function askToInstall(): Promise<InstallAnswer> {
  const asked = offer;
  // Each offer holds once.
  offer = undefined;
  return asked ? (await asked.prompt()).outcome : "unavailable";
}
