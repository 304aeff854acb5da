/** The key of an entry that belongs to one account or, without an owner, to the guest. */
export function ownedKey(key: string, ownerId: string | undefined): string {
  return ownerId ? `${key}_user_${ownerId}` : `${key}_guest`;
}
