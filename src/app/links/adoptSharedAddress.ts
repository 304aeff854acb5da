/*
 * Rewrites the address of a shared mobile page, under "/nimbomobile/", to the app's own route in
 * place, with no reload and no new history entry.
 */
import { segment } from "../../api/request";
import { bestEffort } from "../../kernel/bestEffort";
import { type SharedPost, sharedPost } from "../../posts/share/sharedPost";
import { inviteCode } from "../../saved/inviteCode";
import { inviteCodeIn, routeInLink } from "./routeInLink";

export function adoptSharedAddress(): void {
  const { pathname, href } = window.location;
  if (history.state || !/^\/nimbomobile\//i.test(pathname)) return;
  const route = routeInLink(href);
  if (route && sharedPost) return showOutsideApp(sharedPost, route);
  if (route && !route.startsWith("/activity-webview")) history.replaceState(null, "", route);
}

function showOutsideApp({ kind, id }: SharedPost, route: string): void {
  const code = inviteCodeIn(new URLSearchParams(route.split("?")[1]));
  // The address set below has no query, so the code is taken out and kept first.
  if (code) bestEffort(inviteCode.keep(code));
  history.replaceState(null, "", `/${kind}/${segment(id)}`);
}
