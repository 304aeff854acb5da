import { type NotificationEvent, scope } from "./scope";

/** Leads to the app where it is open, else opens it. There the link passes the same check as any other. */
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
