/*
 * Fetches a person's profile and brings the servers' differing replies into one `UserProfile`.
 * Another person's record is read as it comes; one's own goes through `completeOwnInfo` if it
 * lacks the id or the like count. `partsOf` settles where each field is looked for, and
 * `readProfile` reads the fields from there. The finished profile is also handed to
 * `learnFollows`, which is obtained before the request goes out.
 */
import { RecordReader } from "../kernel/RecordReader";
import { ApiError, passIfGone } from "./ApiError";
import { askForFollows } from "./follow";
import { type Person, readPerson } from "./Person";
import { requestFields } from "./requestFields";
import { session } from "./Session";
import { unquoted } from "./unquoted";

export interface UserProfile extends Person {
  readonly backgroundUrl: string;
  /** The province of the person's IP address. */
  readonly region: string;
  /** Only in one's own profile. */
  readonly phone?: string;
  readonly postCount: number;
  readonly likeCount: number;
  readonly followingCount: number;
  readonly fansCount: number;
}

export const PHONES = ["phone", "phone_number", "mobile", "user_phone", "user_phone_number"];
const BACKGROUNDS = ["user_back_url", "user_background_url", "background_url", "back_url"];

/** Without an id, gives the signed-in person's own profile. */
export async function getUserInfoAll(userId?: string): Promise<UserProfile> {
  const learnFollows = askForFollows();
  const record = await (userId === undefined
    ? fetchOwnInfo()
    : fetchInfo({ is_me: false, be_user_id: userId }));
  const profile = readProfile(record);
  // This has to come before the id is filled in, since the `userId` that was asked for would make
  // an empty reply look like a profile.
  if (!Object.values(profile).some(Boolean)) throw new ApiError("用户信息为空");
  const person = { ...profile, id: profile.id || userId! };
  learnFollows([person]);
  return person;
}

/** Servers put a profile's fields into either part of the record, or beside them. */
function partsOf(record: RecordReader): { about: RecordReader; counts: RecordReader } {
  const info = record.inner("user_info", "userInfo");
  const data = record.inner("user_data", "userData");
  // Both parts can fall back on each other and on the record itself. If `user_info` has the name
  // but the signature stands beside it, both are found; counts are looked for in `user_data`
  // first.
  return { about: info.or(data, record), counts: data.or(record, info) };
}

function readProfile(record: RecordReader): UserProfile {
  const { about, counts } = partsOf(record);
  return {
    ...readPerson(about),
    backgroundUrl: webAddress(about.filledText(...BACKGROUNDS)),
    region: about.text("ip_address"),
    phone: about.filledText(...PHONES),
    postCount: counts.integer("post_count"),
    likeCount: counts.integer("like_count"),
    followingCount: counts.integer("followed_user_count"),
    fansCount: counts.integer("followed_be_user_count"),
  };
}

function webAddress(text = ""): string {
  const address = unquoted(text);
  if (!address || URL.canParse(address)) return address;
  return `https://${address.replace(/^\/+/, "")}`;
}

const fetchInfo = (body: object) => requestFields("POST", "/api/v1/user/info/all", { body });

async function fetchOwnInfo(): Promise<RecordReader> {
  // Read before the first `await`, as the account may change during the call; `completeOwnInfo` is
  // told who asked.
  const ownerId = session.currentUser?.id;
  // If the server has no such profile, an empty record goes on to be completed; other failures are
  // thrown.
  const record = (await fetchInfo({ is_me: true }).catch(passIfGone)) ?? new RecordReader({});
  const { about, counts } = partsOf(record);
  if (about.filledText("user_id") && counts.text("like_count")) return record;
  // Loaded only when a record is incomplete.
  const { completeOwnInfo } = await import("./completeOwnInfo");
  return new RecordReader(await completeOwnInfo(record.source, ownerId));
}
