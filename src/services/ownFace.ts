import { hostedLogin } from "../api/HostedLogin";
import { RecordReader } from "../kernel/RecordReader";
import { ownProfile } from "./ownProfile";

/**
 * The signed-in person's name and picture. Right after a login only the login itself knows them.
 * `nameless` is for somebody who has no name.
 */
export function ownFace(nameless = "用户"): { name: string; avatarUrl: string } {
  const { name, avatarUrl } = ownProfile.current ?? {};
  const known = new RecordReader(hostedLogin.currentSession?.user.user_metadata);
  return {
    name: name || known.filledText("name") || nameless,
    avatarUrl: avatarUrl || (known.filledText("avatar_url", "user_head_url") ?? ""),
  };
}
