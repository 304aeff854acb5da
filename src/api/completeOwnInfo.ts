import { isRecord, RecordReader } from "../kernel/RecordReader";
import { findDeep } from "./findDeep";
import { readPerson } from "./Person";
import { request } from "./request";
import { session } from "./Session";

const STAND_INS = ["/api/v1/user/info", "/api/v1/users/profile"];

const COUNTS = {
  like_count: ["like_count", "liked_count", "likes_count"],
  followed_user_count: ["followed_user_count", "follow_count", "following_count"],
  followed_be_user_count: ["followed_be_user_count", "fans_count", "follower_count"],
};

/**
 * Brings the reply about one's own profile into the usual form. Some servers nest its parts deeper, or need
 * further calls.
 */
export async function completeOwnInfo(reply: unknown, ownerId: string | undefined) {
  const info = partOf(reply, "user_info") ?? (await askStandIns());
  // If somebody else has signed in meanwhile, the answer may be about that person.
  const isOwn = info !== undefined && session.currentUser?.id === ownerId;
  return {
    user_info: isOwn ? { ...info, user_id: ownerId } : {},
    user_data: partOf(reply, "user_data") ?? countsIn([info, reply]),
  };
}

async function askStandIns() {
  for (const path of STAND_INS) {
    const record = new RecordReader(await request("GET", path).catch(() => undefined));
    const { id, name } = readPerson(record);
    if (id || name) return record.source;
  }
  return undefined;
}

const filled = (part: unknown) =>
  isRecord(part) && Object.keys(part).length > 0 ? part : undefined;

function partOf(reply: unknown, name: string) {
  return spellingsOf([name])
    .map((spelling) => findDeep(reply, [spelling], filled))
    .find(Boolean);
}

function countsIn(records: readonly unknown[]) {
  return Object.fromEntries(
    Object.entries(COUNTS).map(([name, aliases]) => [
      name,
      findDeep(records, spellingsOf(aliases), (count) => count),
    ]),
  );
}

/** Adds "userinfo" to "user_info", so that `findDeep` also finds "userInfo". */
const spellingsOf = (names: readonly string[]) =>
  names.flatMap((name) => [name, name.replaceAll("_", "")]);
