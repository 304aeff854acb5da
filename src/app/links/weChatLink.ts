import { inviteCodeIn } from "./routeInLink";

const KEYS = [
  "post_id",
  "type",
  "url",
  "title",
  "shareThumbUrl",
  "thumbUrl",
  "be_user_id",
  "beUserId",
  "id",
];

/** The link that a launch from WeChat stands for. Nothing when it names no page. */
export function weChatLink(payload: Readonly<Record<string, unknown>>): string | undefined {
  const given = new URLSearchParams(
    Object.entries(payload).map(([key, value]) => [key, String(value ?? "").trim()]),
  );
  const path = given.get("path");
  if (!path) return undefined;

  const query = new URLSearchParams();
  for (const key of KEYS) {
    const value = given.get(key);
    if (value) query.set(key, value);
  }
  const code = inviteCodeIn(given);
  if (code) query.set("user_code", code);
  return `${path.startsWith("/") ? "" : "/"}${path}?${query}`;
}
