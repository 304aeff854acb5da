import type { Account, Accounts } from "./Accounts";
import { OFFICIAL_NAME } from "./profileRules";

/** No phone has this number, so nobody can sign in with it. */
const PHONE = "10000000000";

/** The account of customer service. */
export function officialAccount(accounts: Accounts): Account {
  return (
    accounts.withPhone(PHONE) ??
    accounts.add(accounts.draft(PHONE, { name: OFFICIAL_NAME, bio: "有问题，随时留言。" }))
  );
}
