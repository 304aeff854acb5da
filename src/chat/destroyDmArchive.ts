import { destroyVault } from "../platform/destroyVault";
import { files } from "../platform/files";

export const vaultOf = (accountId: string): string => `direct messages of ${accountId}`;

/** Where pictures wait until they are uploaded. */
export const outboxOf = (accountId: string): string => `dm_outbox/${encodeURIComponent(accountId)}`;

/** Leaves nothing of an account's direct messages on this device. */
export async function destroyDmArchive(accountId: string): Promise<void> {
  await Promise.allSettled([
    destroyVault(vaultOf(accountId)),
    files.documents.delete(outboxOf(accountId)),
  ]);
}
