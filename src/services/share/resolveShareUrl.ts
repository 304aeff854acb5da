/*
 * Turns a link into the one that gets shared: trimmed, moved to the H5 host if it is a mobile
 * page, and marked with what the server returns for the shared thing. The marks are awaited first,
 * because the query callback runs synchronously.
 */
import { share } from "../../api/account";
import { environment } from "../../api/environment";
import { session } from "../../api/Session";
import { changeQuery } from "./pageQuery";

export type SharedThing = Readonly<{ id: string; type: Parameters<typeof share>[1] }>;

export async function resolveShareUrl(link: string, shared?: SharedThing): Promise<string> {
  // Text that is no absolute URL, such as "post/5", would make `new URL` throw.
  if (!URL.canParse(link.trim())) return link.trim();
  const marks = shared && session.isAuthenticated ? await marksOf(shared) : [];
  return changeQuery(atShareHost(new URL(link.trim())), (query) => {
    // `set` replaces a mark already in the link, so resharing doesn't pile them up.
    for (const [name, value] of marks) query.set(name, value);
  });
}

function atShareHost({ origin, pathname, search, hash, href }: URL): string {
  const isMobilePage =
    /^\/nimbomobile\//i.test(pathname) && environment.ownOrigins.includes(origin);
  return isMobilePage ? environment.h5BaseUrl + pathname + search + hash : href;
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
