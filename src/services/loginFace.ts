import { hostedLogin } from "../api/HostedLogin";
import { RecordReader } from "../kernel/RecordReader";

/** The signed-in person's name and picture as the login knows them. */
export function loginFace(): { name: string; avatarUrl: string } {
  const known = new RecordReader(hostedLogin.currentSession?.user.user_metadata);
  return {
    name: known.filledText("name") ?? "",
    avatarUrl: known.filledText("avatar_url", "user_head_url") ?? "",
  };
}
