/*
 * Builds a link within the app from a JSON payload. Broken JSON and anything but a record count as
 * empty, so they end like a missing path, with undefined.
 */
import { isRecord } from "../../kernel/RecordReader";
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

export function weChatLink(payload: string): string | undefined {
  const given = new URLSearchParams(
    Object.entries(objectIn(payload)).map(([key, value]) => [key, String(value ?? "").trim()]),
  );
  const path = given.get("path");
  if (!path) return undefined;

  const query = new URLSearchParams();
  // Passes on just the listed keys, in this order, and leaves out blank ones: `spy` never reaches
  // the link.
  for (const key of KEYS) {
    const value = given.get(key);
    if (value) query.set(key, value);
  }
  const code = inviteCodeIn(given);
  if (code) query.set("user_code", code);
  return `${path.startsWith("/") ? "" : "/"}${path}?${query}`;
}

function objectIn(json: string): Readonly<Record<string, unknown>> {
  try {
    const value: unknown = JSON.parse(json);
    return isRecord(value) ? value : {};
  } catch {
    return {};
  }
}
