/** The names under which links carry the campaign's id, the right one first; the others are old slips. */
const TARGET_KEYS = ["targetid", "target_id", "targetId", "tagetid", "taget_id", "tagetId"];

/** The id by which a campaign counts its posts and shares; empty in links without one. */
export function targetIdIn(link: string): string {
  if (!URL.canParse(link)) return "";
  const { search, hash } = new URL(link);
  // Pages behind a "#" have their own query there, which goes first.
  const queries = [hash.split("?")[1], search].map((query) => new URLSearchParams(query));
  const ids = queries.flatMap((query) => TARGET_KEYS.map((key) => query.get(key)?.trim()));
  return ids.find(Boolean) ?? "";
}

/** A link to pass on, with all that the page needs behind its "#" if it has one. */
export function shareLinkTo(link: string, targetId: string): string {
  if (!URL.canParse(link)) return link;
  const url = new URL(link);
  const [route, routeQuery] = url.hash.split("?", 2);
  if (!route || !targetId) return withoutLoneMark(url.href);

  const all = [...url.searchParams, ...new URLSearchParams(routeQuery)];
  const query = new URLSearchParams(Object.fromEntries(all));
  for (const key of TARGET_KEYS) query.delete(key);
  query.set("targetid", targetId);
  url.search = "";
  url.hash = `${route}?${query}`;
  return withoutLoneMark(url.href);
}

/** Some chats take the end of a link for a lone question mark before the "#". */
export function withoutLoneMark(link: string): string {
  return link.replace("?#", "#");
}

/** What a new post is told about the campaign it was made for. */
export function withTargetId(
  parameters: Readonly<Record<string, unknown>>,
  targetId: string,
): Readonly<Record<string, unknown>> {
  const isNamed = TARGET_KEYS.some((key) => String(parameters[key] ?? "").trim());
  return isNamed || !targetId ? parameters : { ...parameters, targetid: targetId };
}
