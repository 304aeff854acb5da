import { isRecord, RecordReader } from "../kernel/RecordReader";
import { isPassing } from "./ApiError";
import { findDeep } from "./findDeep";
import { hostedLogin } from "./HostedLogin";
import { readPerson } from "./Person";
import { request } from "./request";
import { notedAppUserId } from "./resolveAppUserId";
import { session } from "./Session";

const STAND_INS = ["/api/v1/user/info", "/api/v1/users/profile"];

const COUNTS = {
  like_count: ["like_count", "liked_count", "likes_count"],
  followed_user_count: ["followed_user_count", "follow_count", "following_count"],
  followed_be_user_count: ["followed_be_user_count", "fans_count", "follower_count"],
};

/**
 * Brings the reply about one's own profile into the usual form. Some servers nest its parts deeper, or need
 * further calls. For a person without a profile, gives what the login service knows.
 */
export async function completeOwnInfo(reply: unknown, ownerId: string | undefined) {
  const info = personIn(reply) ?? (await askStandIns());
  // If somebody else has signed in meanwhile, the answer may be about that person.
  session.insistOn(ownerId, "请重试");
  const known = info ?? hostedLogin.notes.source;
  const { id } = readPerson(new RecordReader(known));
  return {
    user_info: { ...known, user_id: id || notedAppUserId() || ownerId },
    user_data: { ...countsIn([info, reply]), ...partOf(reply, "user_data") },
  };
}

/** Throws if a call failed, since the person may have a profile nevertheless. */
async function askStandIns() {
  let trouble: unknown;
  for (const path of STAND_INS) {
    try {
      const info = personIn(await request("GET", path));
      if (info) return info;
    } catch (failure) {
      if (isPassing(failure)) trouble = failure;
    }
  }
  if (trouble) throw trouble;
  return undefined;
}

function personIn(reply: unknown) {
  const info = partOf(reply, "user_info") ?? reply;
  const { id, name } = readPerson(new RecordReader(info));
  return isRecord(info) && (id || name) ? info : undefined;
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
