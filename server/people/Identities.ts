/*
 * Links accounts here to accounts at other services through OAuth. `send` remembers who set out
 * and gives a random `state`; `receive` trades that state for the errand and stores the link if it
 * was granted. Errands are held in memory, so a restart ends those under way, while links are in
 * the store.
 */
import { randomBytes } from "node:crypto";
import type { Collection, Store } from "../store";
import { Refusal } from "../Refusal";

/** Somebody's account at another service, linked to their account here. */
export interface Identity {
  readonly id: string;
  readonly accountId: string;
  readonly provider: Provider;
  readonly createdAt: number;
}

export const PROVIDERS = { github: "GitHub", twitter: "X" } as const;
/**
 * Follows the keys above, so a new entry there also widens this type.
 */
export type Provider = keyof typeof PROVIDERS;

/** The linking of an account. */
interface Errand {
  readonly accountId: string;
  readonly provider: Provider;
  readonly returnTo: string;
  readonly endsAt: number;
}

const ERRAND_MS = 10 * 60_000;

export class Identities {
  private readonly identities: Collection<Identity>;
  private readonly errands = new Map<string, Errand>();

  constructor(
    store: Store,
    private readonly clock: () => number,
  ) {
    this.identities = store.collection("identities");
  }

  of(accountId: string): Identity[] {
    return this.identities.where("accountId", accountId);
  }

  /**
   * Gives the OAuth `state`, by which the provider's answer is recognised. Forgets the account's former ones,
   * which could fill the memory.
   */
  send(errand: Omit<Errand, "endsAt">): string {
    for (const [former, { accountId }] of this.errands)
      if (accountId === errand.accountId) this.errands.delete(former);
    const state = randomBytes(24).toString("base64url");
    this.errands.set(state, { ...errand, endsAt: this.clock() + ERRAND_MS });
    return state;
  }

  receive(state: string, isGranted: boolean): Errand {
    const errand = this.errands.get(state);
    // Deleted before the checks, so a state works once, even if it has expired or the person
    // declined.
    this.errands.delete(state);
    if (!errand || errand.endsAt <= this.clock())
      throw new Refusal(400, "授权已过期，请返回应用重试", "bad_oauth_state");
    const { accountId, provider } = errand;
    // An account has one link for each provider, as linking again gives the same id and replaces
    // the record.
    const id = `${provider}-${accountId}`;
    if (isGranted) this.identities.put({ id, accountId, provider, createdAt: this.clock() });
    // Also returned without a grant, so the caller still knows `returnTo`.
    return errand;
  }

  remove(accountId: string, id: string): void {
    // An id that doesn't exist and one of another account get the same refusal.
    if (this.identities.get(id)?.accountId !== accountId)
      throw new Refusal(404, "该账号未绑定", "identity_not_found");
    this.identities.delete(id);
  }
}
