/*
 * Keeps people signed in. Opening a session gives the device a lasting token, of which only the
 * hash is stored, and an access token can then be signed for that session. Either kind leads back
 * to the stored session, so closing it ends both. Using a session prolongs it.
 */
import { createHash, randomBytes } from "node:crypto";
import type { Account } from "./Accounts";
import { signJwt, verifyJwt } from "./jwt";
import type { Collection, Store, Stored } from "../store";

const DAY_MS = 24 * 60 * 60_000;
/** How long a session stays valid after its last use, or up to a day less. */
const SESSION_MS = 30 * DAY_MS;
export const ACCESS_SECONDS = 60 * 60;

/** One sign-in on one device. Its id is the hash of the device's lasting token. */
export interface Session {
  readonly id: string;
  readonly accountId: string;
  readonly expiresAt: number;
}

interface Secret extends Stored {
  readonly value: string;
}

/** A device sends its lasting token, or a short-lived access token. */
export class Sessions {
  private readonly sessions: Collection<Session>;
  private readonly secret: string;

  constructor(
    store: Store,
    private readonly clock: () => number,
  ) {
    this.sessions = store.collection("sessions");
    this.secret = keptSecret(store);
  }

  open(accountId: string): string {
    const now = this.clock();
    // Ended sessions are removed here, at the account's next sign-in, as looking them up doesn't
    // delete them.
    for (const { id, expiresAt } of this.of(accountId))
      if (expiresAt <= now) this.sessions.delete(id);

    // This is the one time the token itself is at hand; later it can only be compared by its hash.
    const token = randomBytes(32).toString("base64url");
    this.sessions.put({ id: hashOf(token), accountId, expiresAt: now + SESSION_MS });
    return token;
  }

  withToken(token: string): Session | undefined {
    return this.live(hashOf(token));
  }

  withAnyToken(token: string): Session | undefined {
    const claims = verifyJwt(token, this.secret);
    // What doesn't verify as an access token is tried as a lasting one.
    if (!claims) return this.withToken(token);
    // `exp` is in seconds and the clock in milliseconds. An access token that hasn't run out still
    // needs a live session.
    return claims.exp * 1000 > this.clock() ? this.live(claims.session_id) : undefined;
  }

  /** Doesn't check whether the login has expired. */
  ownerOf(token: string): string | undefined {
    const id = verifyJwt(token, this.secret)?.session_id ?? hashOf(token);
    return this.sessions.get(id)?.accountId;
  }

  isLive({ id }: Session): boolean {
    return this.live(id) !== undefined;
  }

  accessToken(session: Session, account: Account): { token: string; expiresAt: number } {
    // JWT times are whole seconds: a clock of 5,999 ms gives `iat` 5 and `exp` 3605.
    const issuedAt = Math.floor(this.clock() / 1000);
    const expiresAt = issuedAt + ACCESS_SECONDS;
    const claims = {
      sub: account.id,
      aud: "authenticated",
      role: "authenticated",
      session_id: session.id,
      iat: issuedAt,
      exp: expiresAt,
    };
    return { token: signJwt(claims, this.secret), expiresAt };
  }

  close(session: Session): void {
    this.sessions.delete(session.id);
  }

  /**
   * Keeps the given session, so the device that asks stays signed in.
   */
  closeOthers(session: Session): void {
    for (const other of this.of(session.accountId)) if (other.id !== session.id) this.close(other);
  }

  /**
   * Ends the sessions but keeps their records, so `ownerOf` can still tell whose token it was.
   */
  expireAll(accountId: string): void {
    for (const session of this.of(accountId))
      this.sessions.put({ ...session, expiresAt: this.clock() });
  }

  private of(accountId: string): Session[] {
    return this.sessions.where("accountId", accountId);
  }

  private live(id: string): Session | undefined {
    const now = this.clock();
    const session = this.sessions.get(id);
    // A session is over at the very moment of `expiresAt`, which is why `expireAll` can use the
    // current time.
    if (!session || session.expiresAt <= now) return undefined;
    const expiresAt = now + SESSION_MS;
    // Stores the new expiry once a day at most, and not with every request.
    if (expiresAt - session.expiresAt > DAY_MS) this.sessions.put({ ...session, expiresAt });
    return session;
  }
}

function hashOf(token: string): string {
  return createHash("sha256").update(token).digest("hex");
}

/**
 * Makes the secret once and keeps it in the store, so access tokens stay valid after a restart.
 * Another secret would void them all.
 */
function keptSecret(store: Store): string {
  const secrets = store.collection<Secret>("secrets");
  const kept = secrets.get("access-token");
  if (kept) return kept.value;
  const value = randomBytes(32).toString("hex");
  secrets.put({ id: "access-token", value });
  return value;
}
