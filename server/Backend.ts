import type { FastifyRequest } from "fastify";
import { Accounts, type Account } from "./people/Accounts";
import { announce } from "./messages/announce";
import { Faults } from "./Faults";
import { Notices } from "./messages/Notices";
import { Refusal } from "./Refusal";
import { FIRST_RELEASE, type Release } from "./Release";
import { Sessions, type Session } from "./people/Sessions";
import { SmsCodes, type SmsListener } from "./people/SmsCodes";
import type { Store } from "./store";
import { Switchboard } from "./messages/Switchboard";
import { Wallet } from "./economy/Wallet";

/** What the routes work with. */
export class Backend {
  readonly store: Store;
  readonly clock: () => number;
  readonly accounts: Accounts;
  readonly sessions: Sessions;
  readonly smsCodes: SmsCodes;
  readonly wallet: Wallet;
  readonly notices: Notices;
  readonly faults = new Faults();
  release: Release = FIRST_RELEASE;
  readonly switchboard = new Switchboard();
  /** How long a writer thinks before a script is there. */
  readonly thinkingMs: number;

  constructor(store: Store, clock: () => number, onSms: SmsListener, thinkingMs = 2000) {
    this.thinkingMs = thinkingMs;
    this.store = store;
    this.clock = clock;
    this.accounts = new Accounts(store, clock);
    this.sessions = new Sessions(store, clock);
    this.wallet = new Wallet(store, clock);
    this.smsCodes = new SmsCodes(clock, onSms);
    this.notices = new Notices(store, clock, (notice) => announce(notice, this.switchboard));
  }

  /** The signed-in account that makes the request. */
  caller(request: FastifyRequest): Account {
    return this.signIn(request).account;
  }

  /** As `caller`, for what guests may see too. */
  visitor(request: FastifyRequest): Account | undefined {
    return request.headers.authorization ? this.caller(request) : undefined;
  }

  signIn(request: FastifyRequest): { session: Session; account: Account } {
    const token = /^Bearer (\S+)$/i.exec(request.headers.authorization ?? "")?.[1];
    if (!token) throw new Refusal(401, "请先登录", "no_authorization");
    const session = this.sessions.withAnyToken(token);
    const account = session && this.accounts.get(session.accountId);
    if (!account) throw new Refusal(401, "登录已失效，请重新登录", "session_not_found");
    return { session, account };
  }
}
