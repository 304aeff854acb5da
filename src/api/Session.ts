import { makeAutoObservable, observableRef } from "mobx";
import { secureStore } from "../platform/secureStore";
import { GStorage } from "../storage/GStorage";
import { hostedLogin } from "./HostedLogin";

/** The signed-in person, as the login service knows them. */
export interface SessionUser {
  readonly id: string;
  readonly phone?: string;
}

interface Login {
  readonly token: string;
  readonly user: SessionUser;
}

const STORE_KEY = "session";

/**
 * Who is signed in. The app's own token and the hosted login come and go together.
 * Whoever keeps something personal reacts to `currentUser`.
 */
export class Session {
  private login: Login | undefined = undefined;
  private readonly loginRequests = new Set<() => void>();

  constructor() {
    makeAutoObservable<this, "login" | "loginRequests">(this, {
      login: observableRef,
      loginRequests: false,
    });
  }

  get currentUser(): SessionUser | undefined {
    return this.login?.user;
  }

  get isAuthenticated(): boolean {
    return this.login !== undefined;
  }

  getAccessToken(): string | undefined {
    return this.login?.token;
  }

  /** Takes up the login of the last run. */
  async restoreV2AccessToken(): Promise<void> {
    const stored = await secureStore.read(STORE_KEY);
    if (stored && !this.login) this.become(JSON.parse(stored) as Login);
  }

  /** Fetches what a login will need, while the person types. */
  prepareSignIn(): void {
    void hostedLogin.client().catch(() => {});
  }

  /** Signs in with the token that a login call gave. On failure whoever was signed in stays so. */
  async signIn(token: string): Promise<void> {
    const { id, phone } = await hostedLogin.signIn(token);
    const login = { token, user: { id, phone } };
    await secureStore.write(STORE_KEY, JSON.stringify(login));
    this.become(login);
  }

  /** Ends the login that the server refused, unless a newer one has taken its place. */
  handleUnauthorized(refusedToken: string): void {
    if (refusedToken !== this.getAccessToken()) return;
    void this.logout();
    this.requireLogin();
  }

  /** Ends the login on this device, whatever the server answers. */
  async logout(): Promise<void> {
    this.become(undefined);
    void GStorage.userInfo.put("userInfoCache", null);
    void GStorage.localCache.put("accessKey", { mid: -1, value: "" });
    await secureStore.delete(STORE_KEY);
    // Nothing waits for the server: the login is gone here, and its answer changes nothing.
    void hostedLogin.signOut();
  }

  /** Asks the person to log in, for something that only members can do. */
  requireLogin(): void {
    for (const ask of this.loginRequests) ask();
  }

  onLoginRequired(ask: () => void): () => void {
    this.loginRequests.add(ask);
    return () => this.loginRequests.delete(ask);
  }

  private become(login: Login | undefined): void {
    this.login = login;
  }
}

export const session = new Session();
