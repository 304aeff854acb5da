import { loginProfile, ownProfile } from "./ownProfile";

/**
 * The signed-in person's name and picture. Right after a login, they come from the login service. `nameless`
 * replaces a missing name.
 */
export function ownFace(nameless = "用户"): { name: string; avatarUrl: string } {
  const { name, avatarUrl } = ownProfile.current ?? {};
  const known = loginProfile();
  return { name: name || known.name || nameless, avatarUrl: avatarUrl || known.avatarUrl };
}
