import { answerFor } from "./answerFor";
import { dropOldBuilds, keepBuild } from "./appShell";
import { scope } from "./scope";

scope.addEventListener("install", (event) => {
  event.waitUntil(keepBuild().then(() => scope.skipWaiting()));
});

scope.addEventListener("activate", (event) => {
  event.waitUntil(
    Promise.all([
      dropOldBuilds(),
      scope.registration.navigationPreload?.enable(),
      scope.clients.claim(),
    ]),
  );
});

scope.addEventListener("fetch", (event) => {
  const answer = answerFor(event.request);
  if (answer) event.respondWith(answer(event));
});
