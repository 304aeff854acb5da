import { segment } from "../../api/request";
import { bestEffort } from "../../kernel/bestEffort";
import { type SharedPost, sharedPost } from "../../posts/share/sharedPost";
import { inviteCode } from "../../saved/inviteCode";
import { inviteCodeIn, routeInLink } from "./routeInLink";

/** Turns the address of a shared link, such as "/nimbomobile/#/post/5", into that of the app's own page. */
export function adoptSharedAddress(): void {
  const { pathname, href } = window.location;
  if (history.state || !/^\/nimbomobile\//i.test(pathname)) return;
  const route = routeInLink(href);
  if (route && sharedPost) return showOutsideApp(sharedPost, route);
  // Ignores links that would open a web page inside the app.
  if (route && !route.startsWith("/activity-webview")) history.replaceState(null, "", route);
}

/**
 * Visitors who haven't agreed to the app's terms yet see only the post. The invite code is stored, in case
 * they register later.
 */
function showOutsideApp({ kind, id }: SharedPost, route: string): void {
  const code = inviteCodeIn(new URLSearchParams(route.split("?")[1]));
  if (code) bestEffort(inviteCode.keep(code));
  history.replaceState(null, "", `/${kind}/${segment(id)}`);
}
