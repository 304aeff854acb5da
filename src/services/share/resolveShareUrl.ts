import { share } from "../../api/account";
import { session } from "../../api/Session";

/** Its id, and what the server counts its share as. */
export type SharedThing = Readonly<{ id: string; type: Parameters<typeof share>[1] }>;

/** The link to pass on, which tells who shares. Without an answer from the server it goes without that. */
export async function resolveShareUrl(link: string, shared?: SharedThing): Promise<string> {
  if (!URL.canParse(link.trim())) return link.trim();
  const url = new URL(link.trim());
  const marks = shared && session.isAuthenticated ? await marksOf(shared) : [];

  // Pages behind a "#" read only the query that stands there too.
  const [route, routeQuery] = url.hash.split("?", 2);
  const query = new URLSearchParams(url.hash ? routeQuery : url.search);
  for (const [name, value] of marks) query.set(name, value);
  const text = query.size > 0 ? `?${query}` : "";

  if (url.hash) url.hash = route + text;
  else url.search = text;
  // Some chats take the end of a link for a lone question mark before the "#".
  return url.href.replace("?#", "#");
}

async function marksOf({ id, type }: SharedThing): Promise<[string, string][]> {
  const mark = await share(id, type).catch(() => undefined);
  const named = {
    user_id: mark?.userId,
    user_code: mark?.userCode,
    share_id: mark?.shareId,
    share_type: mark?.shareType,
  };
  return Object.entries(named).flatMap(([name, value]) => (value ? [[name, value]] : []));
}
