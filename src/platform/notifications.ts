interface SystemNotification {
  readonly title: string;
  readonly body: string;
  /** The link that a tap opens. */
  readonly route: string;
}

export async function showNotification({
  title,
  body,
  route,
}: SystemNotification): Promise<boolean> {
  if (globalThis.Notification?.permission !== "granted") return false;
  // Phones only show notifications that come from a service worker.
  const registration = await navigator.serviceWorker?.getRegistration();
  if (!registration?.active) return false;
  // Several tabs may call this for the same message. Notifications with the same tag appear as one.
  const tag = JSON.stringify([title, body, route]);
  await registration.showNotification(title, {
    body,
    tag,
    icon: "/icons/logo-192.png",
    data: route,
  });
  return true;
}

/** Calls `open` with the link of a tapped notification, which the service worker sends to an open app. */
export function onNotificationTap(open: (route: string) => void): void {
  navigator.serviceWorker?.addEventListener("message", ({ data }) => {
    if (typeof data?.tappedRoute === "string") open(data.tappedRoute);
  });
}
