import type { GoTrueClient, GoTrueClientOptions, User } from "@supabase/auth-js";
import { secureStore } from "../platform/secureStore";
import { HttpString } from "./HttpString";

const STORE_KEY = "hostedLogin";
const TIMEOUT_MS = 15_000;

const secureStorage = {
  getItem: async (key: string) => (await secureStore.read(key)) ?? null,
  setItem: (key: string, value: string) => secureStore.write(key, value),
  removeItem: (key: string) => secureStore.delete(key),
};

/**
 * The hosted login service, which knows people's identities and linked accounts.
 * Its client is loaded when first needed: a start doesn't wait for it.
 */
class HostedLogin {
  private loading: Promise<GoTrueClient> | undefined;
  private signingOut: Promise<void> = Promise.resolve();

  client(): Promise<GoTrueClient> {
    this.loading ??= this.load().catch((failure: unknown) => {
      this.loading = undefined;
      throw failure;
    });
    return this.loading;
  }

  /** Signs in with the token that the app's own login gave. */
  async signIn(token: string): Promise<User> {
    // A sign-out still on its way would take the new session with it.
    await this.signingOut;
    const client = await this.client();
    const { data, error } = await client.refreshSession({ refresh_token: token });
    if (error) throw error;
    if (!data.user) throw new Error("登录失败，请稍后重试");
    return data.user;
  }

  signOut(): Promise<void> {
    this.signingOut = this.client()
      .then((client) => client.signOut({ scope: "local" }))
      .catch(() => {})
      // The client keeps its session when the server can't be reached.
      .then(() => secureStore.delete(STORE_KEY));
    return this.signingOut;
  }

  /** A client that keeps nothing, for someone who isn't a member yet. Whoever is signed in stays so. */
  strangersClient(): Promise<GoTrueClient> {
    return this.load({ storageKey: "registration", persistSession: false });
  }

  private async load(
    storage: Partial<GoTrueClientOptions> = { storageKey: STORE_KEY, storage: secureStorage },
  ): Promise<GoTrueClient> {
    const { GoTrueClient } = await import("@supabase/auth-js");
    return new GoTrueClient({
      url: `${HttpString.apiRootUrl}/auth/v1`,
      headers: { apikey: HttpString.authPublicKey },
      fetch: (url, init) => fetch(url, { ...init, signal: AbortSignal.timeout(TIMEOUT_MS) }),
      detectSessionInUrl: false,
      // Its access token is only for its own calls, which renew it when they need it.
      autoRefreshToken: false,
      ...storage,
    });
  }
}

export const hostedLogin = new HostedLogin();
