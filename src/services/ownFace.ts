import { loginFace } from "./loginFace";
import { ownProfile } from "./ownProfile";

/**
 * The signed-in person's name and picture. Right after a login only the login itself knows them.
 * `nameless` is for somebody who has no name.
 */
export function ownFace(nameless = "用户"): { name: string; avatarUrl: string } {
  const { name, avatarUrl } = ownProfile.current ?? {};
  const known = loginFace();
  return { name: name || known.name || nameless, avatarUrl: avatarUrl || known.avatarUrl };
}
