import type { Target } from "../../kernel/Destination";
import { activityPage } from "../../services/activityPage";
import { firstText } from "../routes/visitReader";
import { isInternal } from "./routeInLink";

/** Foreign pages are refused, since they would look like ours. */
export function activityTarget(query: URLSearchParams): Target | undefined {
  const url = decodeLink(firstText(query.get("url")));
  if (url && !(URL.canParse(url) && isInternal(new URL(url)))) return undefined;
  return activityPage.to({ url, title: firstText(query.get("title")) });
}

/** Links come plain or percent-encoded. Decoding a plain link could break the parameters in its query. */
function decodeLink(link: string): string {
  if (URL.canParse(link)) return link;
  try {
    return decodeURIComponent(link);
  } catch {
    return link;
  }
}
