import type { GoTrueClient, GoTrueClientOptions, Session, User } from "@supabase/auth-js";
import { now } from "../kernel/clock";
import { isRecord } from "../kernel/RecordReader";
import { secureStore } from "../platform/secureStore";
import { onServersReturn } from "../platform/serversReturn";
import { environment } from "./environment";

const STORE_KEY = "hostedLogin";
/** Begins the keys of sessions that have ended here, until the service has heard of it. */
const ENDED = "ended login ";
const TIMEOUT_MS = 15_000;

/** What one client remembers. It lies on the device only while it is the session that counts. */
class Memory {
  readonly #values: Map<string, string>;
  #isKept = false;

  constructor(session?: string) {
    this.#values = new Map(session === undefined ? [] : [[STORE_KEY, session]]);
    this.#isKept = session !== undefined;
  }

  readonly getItem = (key: string) => this.#values.get(key) ?? null;

  readonly setItem = async (key: string, value: string) => {
    this.#values.set(key, value);
    if (this.#isKept && key === STORE_KEY) await secureStore.write(key, value);
  };

  readonly removeItem = async (key: string) => {
    this.#values.delete(key);
    if (this.#isKept && key === STORE_KEY) await secureStore.delete(key);
  };

  async keep(): Promise<void> {
    this.#isKept = true;
    await secureStore.write(STORE_KEY, this.getItem(STORE_KEY) ?? "");
  }

  /** From now on the client's session is no longer written to the device. */
  release(): void {
    this.#isKept = false;
  }
}

interface Membership {
  readonly memory: Memory;
  client?: Promise<GoTrueClient> | undefined;
}

/** A person whom the service knows, and who isn't yet the one signed in here. */
export interface HostedSignIn {
  readonly user: User;
  readonly accessToken: string;
  /** When that runs out, in milliseconds since 1970 by this device's clock. */
  readonly expiresAt: number;
  /** Signs them in on this device, in place of whoever was. */
  establish(): Promise<void>;
}

/**
 * The hosted login service, which knows people's identities and linked accounts.
 * Its client is loaded when first needed: a start doesn't wait for it.
 */
class HostedLogin {
  #current: Membership = { memory: new Memory() };

  /** Who is signed in with the service, without asking it. */
  get currentSession(): Session | undefined {
    const text = this.#current.memory.getItem(STORE_KEY);
    return text ? (JSON.parse(text) as Session) : undefined;
  }

  /** Takes up the session that the device keeps. */
  async restore(): Promise<void> {
    const memory = new Memory(await secureStore.read(STORE_KEY));
    this.#current.memory.release();
    this.#current = { memory };
  }

  client(): Promise<GoTrueClient> {
    const { memory } = this.#current;
    return clientOf(this.#current, () => load({ storageKey: STORE_KEY, storage: memory }));
  }

  /** Signs in with a refresh token, such as the app's own login gives. Sign-ins side by side don't touch each other. */
  async signIn(token: string): Promise<HostedSignIn> {
    const memory = new Memory();
    const client = await load({ storageKey: STORE_KEY, storage: memory });
    const { data, error } = await client.refreshSession({ refresh_token: token });
    if (error) throw error;
    if (!data.session) throw new Error("登录失败，请稍后重试");
    return {
      user: data.session.user,
      accessToken: data.session.access_token,
      expiresAt: now() + data.session.expires_in * 1000,
      establish: async () => {
        this.#current.memory.release();
        this.#current = { memory, client: Promise.resolve(client) };
        await memory.keep();
      },
    };
  }

  /** Forgets the session at once. The service is told as soon as it can be, if need be by the next start. */
  async signOut(): Promise<void> {
    const { memory } = this.#current;
    const session = memory.getItem(STORE_KEY);
    memory.release();
    this.#current = { memory: new Memory() };
    await Promise.all([
      session && secureStore.write(ENDED + crypto.randomUUID(), session),
      secureStore.delete(STORE_KEY),
    ]);
    this.endFormer();
  }

  /** Tells the service which sessions have ended here, until it has heard. */
  readonly endFormer = (): void => {
    const ending = secureStore.keys(ENDED).then((places) => Promise.all(places.map(end)));
    ending.catch(() => onServersReturn(this.endFormer));
  };

  /** A client that keeps nothing, for someone who isn't a member yet. Whoever is signed in stays so. */
  strangersClient(): Promise<GoTrueClient> {
    return load({ storageKey: "registration", persistSession: false });
  }
}

/** Fails if the service couldn't be told. Its client then still holds the session, perhaps renewed. */
async function end(place: string): Promise<void> {
  const memory = new Memory(await secureStore.read(place));
  memory.release();
  const client = await load({ storageKey: STORE_KEY, storage: memory });
  const { error } = await client.signOut({ scope: "local" });
  const session = memory.getItem(STORE_KEY);
  if (!session) return secureStore.delete(place);
  await secureStore.write(place, session);
  throw error;
}

/** One client for each membership; a failed attempt is made again. */
function clientOf(
  membership: Membership,
  make: () => Promise<GoTrueClient>,
): Promise<GoTrueClient> {
  membership.client ??= make().catch((failure: unknown) => {
    membership.client = undefined;
    throw failure;
  });
  return membership.client;
}

/** The service has answered that the token no longer holds. */
export const isTokenRefused = (failure: unknown): boolean =>
  isRecord(failure) && [400, 401, 403].includes(Number(failure.status));

/** Fetches the client's code. */
export const loadHostedLogin = () => import("@supabase/auth-js");

async function load(storage: Partial<GoTrueClientOptions>): Promise<GoTrueClient> {
  const { GoTrueClient } = await loadHostedLogin();
  return new GoTrueClient({
    url: `${environment.apiRootUrl}/auth/v1`,
    headers: { apikey: environment.authPublicKey },
    fetch: (url, init) => fetch(url, { ...init, signal: AbortSignal.timeout(TIMEOUT_MS) }),
    detectSessionInUrl: false,
    // The address that leads back from another service then holds a code and no token.
    flowType: "pkce",
    // Whoever needs its access token renews it then.
    autoRefreshToken: false,
    ...storage,
  });
}

export const hostedLogin = new HostedLogin();
