/*
 * Stores people's accounts and checks their passwords. A new account is first drafted, which
 * stores nothing, and then added, which refuses a phone number that is taken. A sign-in by
 * password counts as a try before the password is checked, and success clears the count. Changes
 * write a whole new record in place of the old one.
 */
import { randomInt, randomUUID } from "node:crypto";
import { hashPassword, passwordMatches } from "./passwords";
import { parsePhone } from "./phone";
import { PhoneLimit } from "./PhoneLimit";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";

/**
 * `each` is for one network and phone number, `together` for all networks that the number hasn't
 * signed in from.
 */
const WRONG_PASSWORDS = { each: 10, together: 100 };
const WRONG_PASSWORDS_MS = 10 * 60_000;

export interface Account {
  readonly id: string;
  readonly phone: string;
  readonly createdAt: number;
  /** Missing for people who have never set a password. */
  passwordHash?: string;
  name: string;
  bio: string;
  avatarUrl: string;
  backgroundUrl: string;
  region?: string;
  renamedAt?: number;
  deletionAskedAt?: number;
}

export class Accounts {
  private readonly accounts: Collection<Account>;
  private readonly passwordTries: PhoneLimit;

  constructor(
    store: Store,
    private readonly clock: () => number,
  ) {
    this.accounts = store.collection("accounts");
    this.passwordTries = new PhoneLimit(
      WRONG_PASSWORDS,
      WRONG_PASSWORDS_MS,
      "尝试次数过多，请稍后再试",
      clock,
      store,
    );
  }

  get(id: string): Account | undefined {
    return this.accounts.get(id);
  }

  all(): Account[] {
    return this.accounts.all();
  }

  withPhone(phone: string): Account | undefined {
    // One result is enough, as `add` refuses a second account with the same number.
    return this.accounts.where("phone", phone)[0];
  }

  async withPassword(phoneText: string, password: string, address: string): Promise<Account> {
    // Text that isn't a phone number is kept as typed, so it counts as a try and is refused like a
    // wrong password.
    const phone = parsePhone(phoneText) ?? phoneText;
    // Comes before the first `await`, so that tries arriving at once are all counted.
    this.passwordTries.take(phone, address);
    const account = this.withPhone(phone);
    if (!(await passwordMatches(password, account?.passwordHash)) || !account)
      throw new Refusal(400, "手机号或密码错误");
    this.passwordTries.forget(phone);
    this.passwordTries.noteSignIn(phone, address);
    return account;
  }

  /**
   * `details` come last and so replace any default. The name ends in six digits, from 100000 to
   * 999999.
   */
  draft(phone: string, details: Partial<Account> = {}): Account {
    return {
      id: randomUUID(),
      phone,
      createdAt: this.clock(),
      name: `用户${randomInt(100_000, 1_000_000)}`,
      bio: "",
      avatarUrl: "",
      backgroundUrl: "",
      ...details,
    };
  }

  add(account: Account): Account {
    this.refuseTaken(account.phone);
    this.accounts.put(account);
    return account;
  }

  refuseTaken(phone: string): void {
    const account = this.withPhone(phone);
    if (!account) return;
    // An account keeps its number while its deletion is pending.
    const text = account.deletionAskedAt ? "该账号已申请注销" : "该手机号已注册，请直接登录";
    throw new Refusal(400, text, "phone_exists");
  }

  /**
   * Writes back every field of `account`, so an outdated copy would undo newer changes. The object
   * passed in stays as it was; go on with the returned one.
   */
  change(account: Account, changes: Partial<Account>): Account {
    const changed = { ...account, ...changes };
    this.accounts.put(changed);
    return changed;
  }

  async setPassword({ id, phone }: Account, password: string): Promise<void> {
    this.passwordTries.forget(phone);
    const passwordHash = await hashPassword(password);
    // Reads the account again, as it may have changed while the password was hashed.
    this.change(this.accounts.get(id)!, { passwordHash });
  }
}
