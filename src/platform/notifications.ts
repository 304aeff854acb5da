export interface SystemNotification {
  readonly title: string;
  readonly body: string;
  /** The link that a tap opens. */
  readonly route: string;
}

/** Shows it among those of other apps. Answers false where the person, or the browser, doesn't allow that. */
export async function showNotification({
  title,
  body,
  route,
}: SystemNotification): Promise<boolean> {
  if (globalThis.Notification?.permission !== "granted") return false;
  // Phones take notifications from a worker only.
  const registration = await navigator.serviceWorker?.getRegistration();
  if (!registration?.active) return false;
  // Each open tab hears of the same news; under one tag they show once.
  const tag = JSON.stringify([title, body, route]);
  await registration.showNotification(title, {
    body,
    tag,
    icon: "/icons/logo-192.png",
    data: route,
  });
  return true;
}

/** Tells which link a tapped notification opens. The worker sends it here when the app is open. */
export function onNotificationTap(open: (route: string) => void): void {
  navigator.serviceWorker?.addEventListener("message", ({ data }) => {
    if (typeof data?.tappedRoute === "string") open(data.tappedRoute);
  });
}
