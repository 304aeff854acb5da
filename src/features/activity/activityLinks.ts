import { changeQuery, partsBehindHash, withoutLoneMark } from "../../services/share/pageQuery";

/** The names under which links carry the campaign's id, the right one first; the others are old slips. */
const TARGET_KEYS = ["targetid", "target_id", "targetId", "tagetid", "taget_id", "tagetId"];

/** The id by which a campaign counts its posts and shares; empty in links without one. */
export function targetIdIn(link: string): string {
  if (!URL.canParse(link)) return "";
  const url = new URL(link);
  // Pages behind a "#" have their own query there, which goes first.
  const queries = [partsBehindHash(url).query, url.searchParams];
  const ids = queries.flatMap((query) => TARGET_KEYS.map((key) => query.get(key)?.trim()));
  return ids.find(Boolean) ?? "";
}

/** A link to pass on, which names the campaign where its page looks for it. */
export function shareLinkTo(link: string, targetId: string): string {
  if (!URL.canParse(link)) return link;
  if (!targetId || !new URL(link).hash) return withoutLoneMark(link);
  return changeQuery(link, (query) => {
    for (const key of TARGET_KEYS) query.delete(key);
    query.set("targetid", targetId);
  });
}

/** What a new post is told about the campaign it was made for. */
export function withTargetId(
  parameters: Readonly<Record<string, unknown>>,
  targetId: string,
): Readonly<Record<string, unknown>> {
  const isNamed = TARGET_KEYS.some((key) => String(parameters[key] ?? "").trim());
  return isNamed || !targetId ? parameters : { ...parameters, targetid: targetId };
}
