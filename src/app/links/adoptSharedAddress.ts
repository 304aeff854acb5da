import { segment } from "../../api/request";
import { bestEffort } from "../../kernel/bestEffort";
import { type SharedPost, sharedPost } from "../../posts/share/sharedPost";
import { inviteCode } from "../../saved/inviteCode";
import { inviteCodeIn, routeInLink } from "./routeInLink";

/** Shared links name their page behind "#", where the page stack doesn't look. */
export function adoptSharedAddress(): void {
  const { pathname, href } = window.location;
  if (history.state || !/^\/nimbomobile\//i.test(pathname)) return;
  const route = routeInLink(href);
  if (route && sharedPost) return showOutsideApp(sharedPost, route);
  // Any other page there is the web's own, not one to be shown inside the app.
  if (route && !route.startsWith("/activity-webview")) history.replaceState(null, "", route);
}

/** Those without the app see the post alone. Whoever invited them is remembered, should they join. */
function showOutsideApp({ kind, id }: SharedPost, route: string): void {
  const code = inviteCodeIn(new URLSearchParams(route.split("?")[1]));
  if (code) bestEffort(inviteCode.keep(code));
  history.replaceState(null, "", `/${kind}/${segment(id)}`);
}
