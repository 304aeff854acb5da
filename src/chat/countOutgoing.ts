import { Vault } from "../platform/Vault";
import { vaultOf } from "./destroyDmArchive";

/**
 * Counts the messages on this device that haven't been sent. Reads only the storage, and loads no
 * conversations.
 */
export async function countOutgoing(accountId: string): Promise<number> {
  const outgoing = await new Vault(vaultOf(accountId)).read(["outgoing"]).catch(() => []);
  return outgoing.length;
}
