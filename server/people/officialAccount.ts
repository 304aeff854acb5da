import { pictureUrl } from "../sample/resources";
import type { Account, Accounts } from "./Accounts";
import { OFFICIAL_NAME } from "./profileRules";

/** No phone has this number, so nobody can sign in with it. */
const PHONE = "10000000000";
const LOGO = pictureUrl("logo");

/** The account of customer service. */
export function officialAccount(accounts: Accounts): Account {
  const account =
    accounts.withPhone(PHONE) ??
    accounts.add(accounts.draft(PHONE, { name: OFFICIAL_NAME, bio: "有问题，随时留言。" }));
  return account.avatarUrl ? account : accounts.change(account, { avatarUrl: LOGO });
}

export const isOfficial = ({ phone }: Account): boolean => phone === PHONE;
