/** What stands behind the "#" of a link: a route, and a query that may hold further question marks. */
export function partsBehindHash({ hash }: URL): { route: string; query: URLSearchParams } {
  const [, route = "", query] = /^([^?]*)(.*)$/.exec(hash) ?? [];
  return { route, query: new URLSearchParams(query) };
}

/** A link with another query. A page that has its route behind the "#" reads only the query there. */
export function changeQuery(link: string, change: (query: URLSearchParams) => void): string {
  const url = new URL(link);
  const { route, query } = partsBehindHash(url);
  if (!route.startsWith("#/")) {
    change(url.searchParams);
    return withoutLoneMark(url.href);
  }
  const before = [...url.searchParams].filter(([name]) => !query.has(name));
  const all = new URLSearchParams([...before, ...query]);
  change(all);
  url.search = "";
  url.hash = all.size > 0 ? `${route}?${all}` : route;
  return withoutLoneMark(url.href);
}

/** Some chats take the end of a link for a lone question mark before the "#". */
export function withoutLoneMark(link: string): string {
  return link.replace(/\?+#/, "#");
}
