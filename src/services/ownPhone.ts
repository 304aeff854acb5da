/*
 * Looks for the phone number in the session, then in the login's notes, then in the stored
 * profile; an empty one gives way to the next.
 */
import { hostedLogin } from "../api/HostedLogin";
import { session } from "../api/Session";
import { PHONES } from "../api/users";
import { ownProfile } from "./ownProfile";

export function ownPhone(): string | undefined {
  const noted = hostedLogin.notes.filledText(...PHONES);
  return session.currentUser?.phone || noted || ownProfile.current?.phone;
}
