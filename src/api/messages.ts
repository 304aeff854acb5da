import { isRecord } from "../kernel/RecordReader";
import { request } from "./request";

/** The reply's keys for the eight kinds of notices. */
const UNREAD_KEYS = [
  "post_like",
  "post_favorite",
  "user_follow",
  "comment_back",
  "comment_like",
  "comment_post",
  "system",
  "activity",
];

/** How many notices of all kinds wait to be read. */
export async function fetchUnreadTotal(): Promise<number> {
  const home = await request<unknown>("POST", "/api/v1/user/message/home", { body: {} });
  if (!isRecord(home)) return 0;
  const total = UNREAD_KEYS.reduce((sum, key) => sum + countIn(home[key]), 0);
  return Math.max(total, 0);
}

function countIn(value: unknown): number {
  const count = isRecord(value) ? (value.count ?? value.total) : value;
  return Number(count) || 0;
}
