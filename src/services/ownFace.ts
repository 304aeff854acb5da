/*
 * Takes the name and picture from the stored profile, and where one is empty from the login
 * service; a name empty in both becomes `nameless`.
 */
import { loginProfile, ownProfile } from "./ownProfile";

export function ownFace(nameless = "用户"): { name: string; avatarUrl: string } {
  const { name, avatarUrl } = ownProfile.current ?? {};
  const known = loginProfile();
  return { name: name || known.name || nameless, avatarUrl: avatarUrl || known.avatarUrl };
}
