/*
 * Finds the signed-in person's id in the API, first in the login service's notes and otherwise by
 * asking the server. Replies may nest their fields differently, so the id is looked for from the
 * innermost record outwards.
 */
import { RecordReader } from "../kernel/RecordReader";
import { hostedLogin } from "./HostedLogin";
import { readPerson } from "./Person";
import { requestReply } from "./request";

const IDS = ["user_id", "userid", "userId", "id"];
const AVATARS = ["user_head_url", "avatar_url", "head_url", "face_url", "faceUrl", "avatar"];

/** The signed-in person's id in the API, if the login service's profile has it. */
export const notedAppUserId = (): string | undefined => hostedLogin.notes.filledText(...IDS);

/**
 * A noted id is enough only if the notes also hold a name and a web address for the picture;
 * otherwise the server is asked.
 */
export async function resolveAppUserId(): Promise<string | undefined> {
  const noted = notedAppUserId();
  const { notes } = hostedLogin;
  const hasAvatar = AVATARS.some((name) => notes.filledText(name)?.startsWith("http"));
  if (noted && hasAvatar && readPerson(notes).name) return noted;
  const reply = await requestReply("POST", "/api/v1/user/info/all", { body: { is_me: true } });
  return idIn(new RecordReader(reply));
}

function idIn(reply: RecordReader): string | undefined {
  const payload = unwrap(reply);
  const info = payload.inner("user_info", "userInfo").or(reply.inner("user_info"));
  return [info, payload, reply].map((record) => record.filledText(...IDS)).find(Boolean);
}

/**
 * Follows `data` inwards until it is empty: `{ data: { data: { id: 7 } } }` gives `{ id: 7 }`.
 */
function unwrap(record: RecordReader): RecordReader {
  const data = record.inner("data");
  return Object.keys(data.source).length > 0 ? unwrap(data) : record;
}
