import type { Target } from "../../kernel/Destination";
import { activityPage } from "../../services/activityPage";
import { firstText } from "../routes/visitReader";
import { isInternal } from "./routeInLink";

/** A page of the house on the web. A foreign one inside the app would look like the app's own, so it gets none. */
export function activityTarget(query: URLSearchParams): Target | undefined {
  const url = decodeLink(firstText(query.get("url")));
  if (url && !(URL.canParse(url) && isInternal(new URL(url)))) return undefined;
  // A link's own title would speak in the app's name.
  return activityPage.to({ url, title: "" });
}

/** Links come plain or percent-encoded once. Decoding a plain one would spill its own query. */
function decodeLink(link: string): string {
  if (URL.canParse(link)) return link;
  try {
    return decodeURIComponent(link);
  } catch {
    return link;
  }
}
