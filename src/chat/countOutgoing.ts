import { Vault } from "../platform/Vault";
import { vaultOf } from "./destroyDmArchive";

/** How many messages wait on this device to be sent, or to be sent again. Loads no chats for that. */
export async function countOutgoing(accountId: string): Promise<number> {
  const outgoing = await new Vault(vaultOf(accountId)).read(["outgoing"]).catch(() => []);
  return outgoing.length;
}
