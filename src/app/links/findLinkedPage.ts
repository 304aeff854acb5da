import type { Target } from "../../kernel/Destination";
import { H5InviteUserCodeCache } from "../../saved/H5InviteUserCodeCache";
import { readActivityVisit } from "../routes/activityVisit";
import { AppLinkNormalizer } from "./AppLinkNormalizer";
import { publishLocateIn } from "./publishLocate";
import { inviteCodeIn, isInternal, routeInLink } from "./routeInLink";
import { partsOf, targetOf } from "./targets";

/** Where a link from outside leads. Only pages that do no harm to someone tricked into them are open to it. */
export async function findLinkedPage(rawLink: string): Promise<Target> {
  const route = routeInLink(AppLinkNormalizer.normalizeToAppLink(rawLink) ?? rawLink);
  const { path, query } = partsOf(route ?? "");
  const code = inviteCodeIn(query);
  if (code) void H5InviteUserCodeCache.setFromH5(code);

  if (path === "/create") return { location: "/create/drama" };
  if (path === "/my/profile" || (path === "/activity-webview" && isOwnActivity(query)))
    return { location: route! };
  const publishLocate = publishLocateIn(path, query);
  if (publishLocate) return { location: "/my/profile", args: { publishLocate } };

  const target = await targetOf(path, query);
  if (!target) throw new Error("链接无效");
  return target;
}

/** A foreign page inside the app would look like one of the app's own. */
function isOwnActivity(query: URLSearchParams): boolean {
  const parameters = Object.fromEntries(query);
  const { link } = readActivityVisit({ location: "", parameters, arguments: undefined });
  return link !== "" && isInternal(new URL(link));
}
