import { bestEffort } from "../kernel/bestEffort";
import type { SeenPicture } from "../media/SeenPicture";
import { addPolyfills } from "../platform/polyfills";
import { answerFor } from "./answerFor";
import { judgePicture } from "./answerImage";
import { dropOldBuilds, keepBuild } from "./appShell";
import { patience } from "./askCaches";
import { type NotificationEvent, scope } from "./scope";

addPolyfills();

scope.addEventListener("install", (event) => {
  event.waitUntil(keepBuild().then(() => scope.skipWaiting()));
  // Lets POST requests bypass the worker, which may lose those of a closing page.
  bestEffort(event.addRoutes?.({ condition: { requestMethod: "POST" }, source: "network" }));
});

scope.addEventListener("activate", (event) => {
  event.waitUntil(
    Promise.all([
      // Doesn't wait long for the caches, since pages may get no answer before the worker is activated.
      Promise.race([dropOldBuilds(), patience()]),
      scope.registration.navigationPreload?.enable(),
      scope.clients.claim(),
    ]),
  );
});

scope.addEventListener("notificationclick", (event) => event.waitUntil(openNotification(event)));

scope.addEventListener("message", (event) => {
  event.waitUntil(judgePicture(event.data as SeenPicture));
});

scope.addEventListener("fetch", (event) => {
  const answer = answerFor(event.request);
  if (answer) event.respondWith(answer(event));
});

/** Opens a notification's link in the open app, or opens the app with it. The app checks the link. */
async function openNotification({ notification }: NotificationEvent): Promise<void> {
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
