/*
 * Names the places of an account's stored messages and pictures, and deletes both.
 */
import { destroyVault } from "../platform/destroyVault";
import { files } from "../platform/files";

export const vaultOf = (accountId: string): string => `direct messages of ${accountId}`;

/** The folder of pictures that aren't uploaded yet. */
export const outboxOf = (accountId: string): string =>
  `/documents/dm_outbox/${encodeURIComponent(accountId)}`;

export async function destroyDmArchive(accountId: string): Promise<void> {
  // One failed deletion doesn't stop the other, and neither reaches the caller.
  await Promise.allSettled([destroyVault(vaultOf(accountId)), files.delete(outboxOf(accountId))]);
}
