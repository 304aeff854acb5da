import { RecordReader } from "../kernel/RecordReader";
import { hostedLogin } from "./HostedLogin";
import { requestReply } from "./request";

const IDS = ["user_id", "userid", "userId", "id"];
const NAMES = ["user_name", "nickname", "nick_name", "name", "username"];
const AVATARS = ["user_head_url", "avatar_url", "head_url", "face_url", "faceUrl", "avatar"];
const MOST_ENVELOPES = 4;

/** The signed-in person's id in the API, if the login service's profile has it. */
export const notedAppUserId = (): string | undefined => hostedLogin.notes.filledText(...IDS);

export async function resolveAppUserId(): Promise<string | undefined> {
  const noted = notedAppUserId();
  if (noted && showsPerson(hostedLogin.notes)) return noted;
  const reply = await requestReply("POST", "/api/v1/user/info/all", { body: { is_me: true } });
  return idIn(new RecordReader(reply));
}

function showsPerson(record: RecordReader): boolean {
  const hasAvatar = AVATARS.some((name) => record.filledText(name)?.startsWith("http"));
  return hasAvatar && record.filledText(...NAMES) !== undefined;
}

function idIn(reply: RecordReader): string | undefined {
  const payload = unwrap(reply, MOST_ENVELOPES);
  const info = payload.inner("user_info", "userInfo").or(reply.inner("user_info"));
  return [info, payload, reply].map((record) => record.filledText(...IDS)).find(Boolean);
}

function unwrap(record: RecordReader, times: number): RecordReader {
  const data = record.inner("data");
  return times > 0 && Object.keys(data.source).length > 0 ? unwrap(data, times - 1) : record;
}
