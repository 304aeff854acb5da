import type { GoTrueClient, GoTrueClientOptions, Session, User } from "@supabase/auth-js";
import { now } from "../kernel/clock";
import { isRecord, RecordReader } from "../kernel/RecordReader";
import { secureStore } from "../platform/secureStore";
import { onServersReturn } from "../platform/serversReturn";
import { environment } from "./environment";

const STORE_KEY = "hostedLogin";
/** Key prefix of signed-out sessions. */
const ENDED = "ended login ";
const TIMEOUT_MS = 15_000;

/** Storage for one `GoTrueClient`. Also writes the session to the device while `#isKept` is set. */
class ClientStorage {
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

  release(): void {
    this.#isKept = false;
  }
}

interface Connection {
  readonly storage: ClientStorage;
  client?: Promise<GoTrueClient> | undefined;
}

/** A sign-in that the service has accepted. The device stores its session only when `establish` is called. */
export interface HostedSignIn {
  readonly user: User;
  readonly accessToken: string;
  /** When the access token expires, in milliseconds since 1970 by the server's clock. */
  readonly expiresAt: number;
  establish(): Promise<void>;
}

class HostedLogin {
  #current: Connection = { storage: new ClientStorage() };

  /** The service may have ended this session. */
  get currentSession(): Session | undefined {
    const text = this.#current.storage.getItem(STORE_KEY);
    return text ? (JSON.parse(text) as Session) : undefined;
  }

  /** What the service has noted about the signed-in person, such as their name. */
  get notes(): RecordReader {
    return new RecordReader(this.currentSession?.user.user_metadata);
  }

  async restore(): Promise<void> {
    const storage = new ClientStorage(await secureStore.read(STORE_KEY));
    this.#current.storage.release();
    this.#current = { storage };
  }

  client(): Promise<GoTrueClient> {
    const connection = this.#current;
    const { storage } = connection;
    connection.client ??= load({ storageKey: STORE_KEY, storage }).catch((failure: unknown) => {
      connection.client = undefined;
      throw failure;
    });
    return connection.client;
  }

  /**
   * Signs in with a refresh token. Each sign-in has a client of its own, so that two at the same time can't
   * mix.
   */
  async signIn(token: string): Promise<HostedSignIn> {
    const storage = new ClientStorage();
    const client = await load({ storageKey: STORE_KEY, storage });
    const { data, error } = await client.refreshSession({ refresh_token: token });
    if (error) throw error;
    if (!data.session) throw new Error("登录失败，请稍后重试");
    return {
      user: data.session.user,
      accessToken: data.session.access_token,
      expiresAt: now() + data.session.expires_in * 1000,
      establish: async () => {
        this.#current.storage.release();
        this.#current = { storage, client: Promise.resolve(client) };
        await storage.keep();
      },
    };
  }

  /** The login service is told in the background, and again later if that fails. */
  async signOut(): Promise<void> {
    const { storage } = this.#current;
    const session = storage.getItem(STORE_KEY);
    storage.release();
    this.#current = { storage: new ClientStorage() };
    await Promise.all([
      session && secureStore.write(ENDED + crypto.randomUUID(), session),
      secureStore.delete(STORE_KEY),
    ]);
    this.endFormer();
  }

  /** Asks the login service to end the sessions that were signed out here. */
  readonly endFormer = (): void => {
    const ending = secureStore.keys(ENDED).then((places) => Promise.all(places.map(end)));
    ending.catch(() => onServersReturn(this.endFormer));
  };

  /** A client that stores nothing, so that a registration doesn't replace the current session. */
  registrationClient(): Promise<GoTrueClient> {
    return load({ storageKey: "registration", persistSession: false });
  }
}

/**
 * Asks the login service to end a stored session. If that fails, stores it again, since the attempt may have
 * renewed its tokens.
 */
async function end(place: string): Promise<void> {
  const storage = new ClientStorage(await secureStore.read(place));
  storage.release();
  const client = await load({ storageKey: STORE_KEY, storage });
  const { error } = await client.signOut({ scope: "local" });
  const session = storage.getItem(STORE_KEY);
  if (!session) return secureStore.delete(place);
  await secureStore.write(place, session);
  throw error;
}

export const isTokenRefused = (failure: unknown): boolean =>
  isRecord(failure) && [400, 401, 403].includes(Number(failure.status));

export const loadHostedLogin = () => import("@supabase/auth-js");

async function load(storage: Partial<GoTrueClientOptions>): Promise<GoTrueClient> {
  const { GoTrueClient } = await loadHostedLogin();
  return new GoTrueClient({
    url: `${environment.apiRootUrl}/auth/v1`,
    headers: { apikey: environment.authPublicKey },
    fetch: (url, init) => fetch(url, { ...init, signal: AbortSignal.timeout(TIMEOUT_MS) }),
    detectSessionInUrl: false,
    // With PKCE, the address that leads back from a login holds a one-time code and no token.
    flowType: "pkce",
    autoRefreshToken: false,
    ...storage,
  });
}

export const hostedLogin = new HostedLogin();
