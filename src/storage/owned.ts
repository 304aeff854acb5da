/**
 * Gives each owner a separate key: "a" becomes "a_user_7" for owner "7", and "a_guest" if the id
 * is undefined or empty.
 */
export function ownedKey(key: string, ownerId: string | undefined): string {
  return ownerId ? `${key}_user_${ownerId}` : `${key}_guest`;
}
