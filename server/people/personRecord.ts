/*
 * Turns an account into the record shown to others, with the name and the bio under two keys each.
 */
import type { Account } from "./Accounts";

/** What anyone may see of a person. */
export function personRecord(account: Account) {
  return {
    user_id: account.id,
    user_name: account.name,
    name: account.name,
    user_head_url: account.avatarUrl,
    user_back_url: account.backgroundUrl,
    user_bio: account.bio,
    sign: account.bio,
    ip_address: account.region ?? "",
  };
}
