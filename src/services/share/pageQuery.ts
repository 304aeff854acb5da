/** "#/post?id=3" gives the route "#/post" and the query "id=3". */
export function partsBehindHash({ hash }: URL): { route: string; query: URLSearchParams } {
  const [, route = "", query] = /^([^?]*)(.*)$/.exec(hash) ?? [];
  return { route, query: new URLSearchParams(query) };
}

/** Changes a link's query. If the link has a route behind the "#", the query moves there. */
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

/** Removes a "?" right before the "#". */
export function withoutLoneMark(link: string): string {
  return link.replace(/\?+#/, "#");
}
