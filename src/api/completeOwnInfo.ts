import { isRecord, RecordReader } from "../kernel/RecordReader";
import { isPassing } from "./ApiError";
import { findDeep, textOf } from "./findDeep";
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
    user_data: { ...countsIn([info, reply]), ...partOf(reply, "user_data", "userdata") },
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
  const info = new RecordReader(partOf(reply, "user_info", "userinfo") ?? reply);
  const { id, name } = readPerson(info);
  return id || name ? info.source : undefined;
}

const partOf = (reply: unknown, ...names: string[]) =>
  names.map((name) => findDeep(reply, [name], filledRecord)).find(Boolean);

const filledRecord = (part: unknown) =>
  isRecord(part) && Object.keys(part).length > 0 ? part : undefined;

function countsIn(records: readonly unknown[]) {
  return Object.fromEntries(
    Object.entries(COUNTS).map(([name, aliases]) => {
      // Also finds "fansCount".
      const spellings = aliases.flatMap((alias) => [alias, alias.replaceAll("_", "")]);
      return [name, findDeep(records, spellings, textOf)];
    }),
  );
}
