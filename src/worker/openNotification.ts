import { type NotificationEvent, scope } from "./scope";

/** Opens a notification's link in the open app, or opens the app with it. The app checks the link. */
export async function openNotification({ notification }: NotificationEvent): Promise<void> {
  notification.close();
  const route = String(notification.data);
  const [client] = await scope.clients.matchAll({ type: "window" });
  if (!client) {
    await scope.clients.openWindow(`/deep-link-bridge?rawLink=${encodeURIComponent(route)}`);
    return;
  }
  client.postMessage({ tappedRoute: route });
  await client.focus();
}
