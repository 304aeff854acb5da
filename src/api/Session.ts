import { makeAutoObservable, observableRef, reaction } from "mobx";
import { bestEffort } from "../kernel/bestEffort";
import { Broadcast } from "../kernel/Broadcast";
import { now } from "../kernel/clock";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { pause } from "../kernel/pause";
import { secureStore } from "../platform/secureStore";
import { ApiError, OfflineError } from "./ApiError";
import { type HomeVisit, loginPage } from "./loginPage";
import { hostedLogin, type HostedSignIn, isTokenRefused, loadHostedLogin } from "./HostedLogin";

/** The signed-in person, as the login service knows them. */
interface SessionUser {
  readonly id: string;
  readonly phone?: string;
}

interface Login {
  /** The app's own token, or else the hosted login's access token. */
  readonly token: string;
  /** When the hosted login's token expires, in milliseconds since 1970. Unset for the app's own token. */
  readonly expiresAt?: number;
  readonly user: SessionUser;
}

type Bearer = Omit<Login, "user">;

const STORE_KEY = "session";
/** A call first renews a token that expires sooner than this, so that it is still valid on arrival. */
const RENEW_AHEAD_MS = 60_000;
/** How long a call waits for a new token. Without this limit, it would wait some 25 seconds when offline. */
const RENEWAL_WAIT_MS = 5000;

/** Who is signed in. The app's own login and the hosted one begin and end together. */
export class Session {
  private current: Login | undefined = undefined;
  /** The person whose pages are open. Unlike `currentUser`, this stays when their login expires. */
  ownerId: string | undefined = undefined;
  readonly loginRequests = new Broadcast<void>();
  /**
   * Sent with a person's id when they sign out in this tab, or when somebody else's login here replaces
   * theirs. Not sent when their login expires.
   */
  readonly signOuts = new Broadcast<string>();
  /** Sent when the signed-in account has been deleted. */
  readonly deletions = new Broadcast<void>();
  /** Sent when the login stored on the device may have changed, so that other tabs follow. */
  readonly storeChanges = new Broadcast<void>();
  readonly #changes = new KeyedQueue();
  #latestSignIn = 0;
  readonly #renewals = new Map<Login, Promise<string>>();

  constructor() {
    makeAutoObservable<this, "current">(this, { current: observableRef });
  }

  get currentUser(): SessionUser | undefined {
    return this.current?.user;
  }

  get isAuthenticated(): boolean {
    return this.current !== undefined;
  }

  getAccessToken(): string | undefined {
    return this.current?.token;
  }

  async getLiveAccessToken(): Promise<string | undefined> {
    const login = this.current;
    if (!login?.expiresAt || now() < login.expiresAt - RENEW_AHEAD_MS) return login?.token;
    const token = await this.renewSoon(login);
    if (!token) throw new OfflineError("无法连接服务器，请检查网络");
    return token;
  }

  async renewRefused(refusedToken: string): Promise<string | undefined> {
    const login = this.current;
    if (!login?.expiresAt || login.token !== refusedToken) return undefined;
    const token = await this.renewSoon(login);
    return token && token !== refusedToken ? token : undefined;
  }

  /** Takes over the login that is stored on the device. Another tab may have changed it. */
  restoreV2AccessToken(): Promise<void> {
    return this.#changes.run(STORE_KEY, async () => {
      const [login] = await Promise.all([readLogin(), hostedLogin.restore()]);
      this.become(login);
    });
  }

  prepareSignIn(): void {
    bestEffort(loadHostedLogin());
  }

  /**
   * Signs in with the token that a login call gave. If the server refuses it, the former person stays signed
   * in.
   */
  signIn(token: string, signal?: AbortSignal): Promise<void> {
    return this.beginLogin(token, () => ({ token }), signal);
  }

  /** Like `signIn`, but right after a registration. */
  signInHosted(refreshToken: string, signal?: AbortSignal): Promise<void> {
    return this.beginLogin(refreshToken, hostedBearer, signal);
  }

  /**
   * Ends a login that the server has refused, if it is still the current one. Also asks the person to log in
   * again, unless the account was deleted.
   */
  handleUnauthorized(refusedToken: string, isDeleted = false): void {
    if (refusedToken !== this.getAccessToken()) return;
    if (isDeleted) return this.leaveDeleted();
    void this.endLogin(refusedToken);
    this.requireLogin();
  }

  /** Signs out because the account was deleted, here or on another device. */
  leaveDeleted(): void {
    if (!this.isAuthenticated) return;
    void this.logout();
    this.deletions.send();
  }

  async logout(): Promise<void> {
    this.sendOff();
    this.ownerId = undefined;
    await this.endLogin();
  }

  /** Ends the login without sending `signOuts`, which would delete the person's unsent words. */
  async endLogin(refusedToken?: string): Promise<void> {
    this.become(undefined);
    await this.#changes.run(STORE_KEY, async () => {
      const kept = refusedToken && (await readLogin());
      if (kept && kept.token !== refusedToken) return;
      await Promise.all([secureStore.delete(STORE_KEY), hostedLogin.signOut()]);
    });
    this.storeChanges.send();
  }

  requireLogin(): boolean {
    if (!this.isAuthenticated) this.loginRequests.send();
    return this.isAuthenticated;
  }

  async login(next: HomeVisit = {}): Promise<boolean> {
    if (!this.isAuthenticated) await loginPage.open(next);
    return this.isAuthenticated;
  }

  insistOn(personId: string | undefined, advice: string): void {
    if (this.currentUser?.id === personId) return;
    throw new ApiError(this.isAuthenticated ? `账号已切换，${advice}` : "请先登录");
  }

  onPersonChange(listener: () => void): () => void {
    return reaction(
      () => this.currentUser?.id,
      () => listener(),
    );
  }

  /** Calls `listener` when the open pages no longer belong to the person who opened them. */
  onOwnerChange(listener: () => void): () => void {
    return reaction(
      () => this.ownerId,
      (_, former) => former !== undefined && listener(),
    );
  }

  private async beginLogin(
    refreshToken: string,
    bearerOf: (hosted: HostedSignIn) => Bearer,
    signal?: AbortSignal,
  ): Promise<void> {
    const turn = ++this.#latestSignIn;
    const hosted = await hostedLogin.signIn(refreshToken);
    await this.#changes.run(STORE_KEY, async () => {
      signal?.throwIfAborted();
      if (turn !== this.#latestSignIn) throw new Error("已改用其他账号登录");
      const login = { ...bearerOf(hosted), user: { id: hosted.user.id, phone: hosted.user.phone } };
      // Ends the former login on the server, too.
      await hostedLogin.signOut();
      await keep(login, hosted);
      this.sendOff(login.user.id);
      this.become(login);
      this.storeChanges.send();
    });
  }

  private renewSoon(login: Login): Promise<string | void> {
    const renewal =
      this.#renewals.get(login) ?? this.renew(login).finally(() => this.#renewals.delete(login));
    this.#renewals.set(login, renewal);
    return Promise.race([renewal, pause(RENEWAL_WAIT_MS)]).catch(() => undefined);
  }

  private async renew(login: Login): Promise<string> {
    const refreshToken = hostedLogin.currentSession?.refresh_token;
    if (!refreshToken) return login.token;
    try {
      const hosted = await hostedLogin.signIn(refreshToken);
      await this.#changes.run(STORE_KEY, async () => {
        if (this.current !== login) return;
        const renewed = { ...login, ...hostedBearer(hosted) };
        // Comes before the first `await`: later, it could undo a logout.
        this.become(renewed);
        await keep(renewed, hosted);
        this.storeChanges.send();
      });
      return hosted.accessToken;
    } catch (failure) {
      if (isTokenRefused(failure)) return login.token;
      throw failure;
    }
  }

  private sendOff(newcomerId?: string): void {
    const id = this.currentUser?.id;
    if (id && id !== newcomerId) this.signOuts.send(id);
  }

  private become(login: Login | undefined): void {
    this.current = login;
    this.ownerId = login?.user.id ?? this.ownerId;
  }
}

function hostedBearer({ accessToken, expiresAt }: HostedSignIn): Bearer {
  return { token: accessToken, expiresAt };
}

async function readLogin(): Promise<Login | undefined> {
  const stored = await secureStore.read(STORE_KEY);
  return stored === undefined ? undefined : (JSON.parse(stored) as Login);
}

async function keep(login: Login, hosted: HostedSignIn): Promise<void> {
  await secureStore.write(STORE_KEY, JSON.stringify(login));
  await hosted.establish();
}

export const session = new Session();
