/*
 * Counts an account's stored outgoing messages; a failed read counts as none.
 */
import { Vault } from "../platform/Vault";
import { vaultOf } from "./destroyDmArchive";

export async function countOutgoing(accountId: string): Promise<number> {
  const outgoing = await new Vault(vaultOf(accountId)).read(["outgoing"]).catch(() => []);
  return outgoing.length;
}
