import { hostedLogin } from "../api/HostedLogin";
import { session } from "../api/Session";
import { PHONES } from "../api/users";
import { RecordReader } from "../kernel/RecordReader";
import { ownProfile } from "./ownProfile";

export function ownPhone(): string | undefined {
  const noted = new RecordReader(hostedLogin.currentSession?.user.user_metadata);
  return session.currentUser?.phone || noted.filledText(...PHONES) || ownProfile.current?.phone;
}
