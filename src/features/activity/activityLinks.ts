/*
 * Reads and writes a campaign's id in links and in a post's parameters. Reading accepts the
 * spellings in TARGET_KEYS, while writing uses `targetid`.
 */
import { TARGET_KEYS } from "../../posts/publish/targetKeys";
import { changeQuery, partsBehindHash, withoutLoneMark } from "../../services/share/pageQuery";

export function targetIdIn(link: string): string {
  if (!URL.canParse(link)) return "";
  const url = new URL(link);
  const queries = [partsBehindHash(url).query, url.searchParams];
  // The query behind the hash wins: with `targetid=2` before the hash and `target_id=9` behind it,
  // the id is 9. Blank values are passed over.
  const ids = queries.flatMap((query) => TARGET_KEYS.map((key) => query.get(key)?.trim()));
  return ids.find(Boolean) ?? "";
}

export function shareLinkTo(link: string, targetId: string): string {
  if (!URL.canParse(link)) return link;
  if (!targetId || !new URL(link).hash) return withoutLoneMark(link);
  return changeQuery(link, (query) => {
    for (const key of TARGET_KEYS) query.delete(key);
    query.set("targetid", targetId);
  });
}

export function withTargetId(
  parameters: Readonly<Record<string, unknown>>,
  targetId: string,
): Readonly<Record<string, unknown>> {
  // A null or blank value doesn't count as an id that the page has named.
  const isNamed = TARGET_KEYS.some((key) => String(parameters[key] ?? "").trim());
  return isNamed || !targetId ? parameters : { ...parameters, targetid: targetId };
}
