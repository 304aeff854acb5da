import { hostedLogin } from "../../../api/HostedLogin";
import { ownProfile } from "../../../services/ownProfile";

/** The signed-in person's name and picture. Right after a login only the login itself knows them. */
export function ownFace(): { name: string; avatarUrl: string } {
  const { name, avatarUrl } = ownProfile.current ?? {};
  const known = hostedLogin.currentSession?.user.user_metadata ?? {};
  return {
    name: name || String(known.name ?? "") || "用户",
    avatarUrl: avatarUrl || String(known.avatar_url ?? ""),
  };
}
