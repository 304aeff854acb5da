import { RecordReader } from "../kernel/RecordReader";
import { ApiError } from "./ApiError";
import { askForFollows } from "./follow";
import { type Person, readPerson } from "./Person";
import { request } from "./request";
import { session } from "./Session";
import { wholePoints } from "./wholePoints";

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

export async function getUserInfoAll(userId?: string): Promise<UserProfile> {
  const learnFollows = askForFollows();
  const record = await (userId === undefined
    ? fetchOwnInfo()
    : fetchInfo({ is_me: false, be_user_id: userId }));
  const counts = record.inner("user_data", "userData");
  const info = record.inner("user_info", "userInfo");
  const person = readPerson(info);
  if (!person.id) throw new ApiError("用户信息为空");
  learnFollows([person]);
  return {
    ...person,
    backgroundUrl: info.text("user_back_url"),
    region: info.text("ip_address"),
    phone: info.filledText("phone", "mobile", "user_phone"),
    postCount: counts.integer("post_count"),
    likeCount: counts.integer("like_count"),
    followingCount: counts.integer("followed_user_count"),
    fansCount: counts.integer("followed_be_user_count"),
  };
}

async function fetchInfo(body: object): Promise<RecordReader> {
  return new RecordReader(await request("POST", "/api/v1/user/info/all", { body }));
}

async function fetchOwnInfo(): Promise<RecordReader> {
  const ownerId = session.currentUser?.id;
  const record = await fetchInfo({ is_me: true });
  const isWhole =
    record.inner("user_info").text("user_id") && record.inner("user_data").text("like_count");
  if (isWhole) return record;
  const { completeOwnInfo } = await import("./completeOwnInfo");
  return new RecordReader(await completeOwnInfo(record.source, ownerId));
}

export async function getAvailableQuotaPoints(): Promise<number> {
  const body = { page: 1, size: 1 };
  const record = new RecordReader(await request("POST", "/api/v1/user/limit/record", { body }));
  const quota = record.optionalNumber("available_quota");
  if (quota === undefined) throw new ApiError("积分余额格式错误");
  return wholePoints(quota);
}
