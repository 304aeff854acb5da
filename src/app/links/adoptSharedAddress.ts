import { routeInLink } from "./routeInLink";

/** Shared links name their page behind "#", where the page stack doesn't look. */
export function adoptSharedAddress(): void {
  const { pathname, href } = window.location;
  if (history.state || !/^\/nimbomobile\//i.test(pathname)) return;
  const route = routeInLink(href);
  // Any other page there is the web's own, not one to be shown inside the app.
  if (route && !route.startsWith("/activity-webview")) history.replaceState(null, "", route);
}
