import { EVERYONE, type Notice, NOTICE_KINDS } from "./Notice";
import type { Switchboard } from "./Switchboard";

/** Tells whom a notice is for that there is news; the lists hold the rest. */
export function announce(switchboard: Switchboard, notice: Notice): void {
  const { accountId, kind, fromAccountId = "", title } = notice;
  const isForAll = accountId === EVERYONE;
  const content = {
    to_user_id: isForAll ? "" : accountId,
    message_type: NOTICE_KINDS.indexOf(kind),
    user_id: fromAccountId,
    title,
  };
  const frame = { type: "text", content };
  if (isForAll) switchboard.tellEveryone(frame);
  else switchboard.tell(accountId, frame);
}
