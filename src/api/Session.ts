import { makeAutoObservable, observableRef, reaction } from "mobx";
import { bestEffort } from "../kernel/bestEffort";
import { Broadcast } from "../kernel/Broadcast";
import { now } from "../kernel/clock";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { pause } from "../kernel/pause";
import { secureStore } from "../platform/secureStore";
import { ApiError, NetworkError } from "./ApiError";
import { type HomeVisit, loginPage } from "./loginPage";
import { hostedLogin, type HostedSignIn, isTokenRefused, loadHostedLogin } from "./HostedLogin";

/** The signed-in person, as the login service knows them. */
export interface SessionUser {
  readonly id: string;
  readonly phone?: string;
}

interface Login {
  /** The app's own, or else the hosted login's access token. */
  readonly token: string;
  /** When the hosted login's token runs out, in milliseconds since 1970. The app's own never does. */
  readonly expiresAt?: number;
  readonly user: SessionUser;
}

type Bearer = Omit<Login, "user">;

const STORE_KEY = "session";
/** A token must still hold when its call arrives. */
const RENEW_AHEAD_MS = 60_000;
/** Without a network the login service's client tries for half a minute. No call waits that long. */
const RENEWAL_WAIT_MS = 5000;

/**
 * Who is signed in. The app's own token and the hosted login come and go together.
 * Whoever keeps something personal follows `onPersonChange`.
 */
export class Session {
  private current: Login | undefined = undefined;
  /**
   * Whose pages are open. They stay somebody's own after their login ran out, until they sign out or
   * somebody else signs in.
   */
  ownerId: string | undefined = undefined;
  /** Somebody has to log in before what they asked for. */
  readonly loginRequests = new Broadcast<void>();
  /**
   * Somebody leaves this device, by their id: they sign out, or somebody else signs in. After a login that ran
   * out they will be back.
   */
  readonly signOuts = new Broadcast<string>();
  /** The account that was signed in is deleted. */
  readonly deletions = new Broadcast<void>();
  /** The device now keeps another login, or none. */
  readonly storeChanges = new Broadcast<void>();
  /** Changes to what lies on the device, one after the other. */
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

  /** The token for a call that is made now, renewed first if it is running out. */
  async getLiveAccessToken(): Promise<string | undefined> {
    const login = this.current;
    if (!login?.expiresAt || now() < login.expiresAt - RENEW_AHEAD_MS) return login?.token;
    const token = await this.renewSoon(login);
    if (!token) throw new NetworkError("无法连接服务器，请检查网络");
    return token;
  }

  /** Gives another token in the place of one that has run out, though by the phone's clock it hadn't. */
  async renewRefused(refusedToken: string): Promise<string | undefined> {
    const login = this.current;
    if (!login?.expiresAt || login.token !== refusedToken) return undefined;
    const token = await this.renewSoon(login);
    return token && token !== refusedToken ? token : undefined;
  }

  /** Takes up the login that the device keeps, from the last run or from another tab. */
  restoreV2AccessToken(): Promise<void> {
    return this.#changes.run(STORE_KEY, async () => {
      const [login] = await Promise.all([readLogin(), hostedLogin.restore()]);
      this.become(login);
    });
  }

  /** Fetches what a login will need, while the person types. */
  prepareSignIn(): void {
    bestEffort(loadHostedLogin());
  }

  /**
   * Signs in with the token that a login call gave. On failure whoever was signed in stays so. Of two
   * sign-ins under way, the one begun last counts.
   */
  signIn(token: string, signal?: AbortSignal): Promise<void> {
    return this.beginLogin(token, () => ({ token }), signal);
  }

  /** As `signIn`, for somebody who has registered with the hosted login and has no token of the app's own. */
  signInHosted(refreshToken: string, signal?: AbortSignal): Promise<void> {
    return this.beginLogin(refreshToken, hostedBearer, signal);
  }

  /** Ends the login that the server refused, unless a newer one has taken its place. */
  handleUnauthorized(refusedToken: string, isDeleted = false): void {
    if (refusedToken !== this.getAccessToken()) return;
    if (isDeleted) return this.leaveDeleted();
    void this.endLogin(refusedToken);
    this.requireLogin();
  }

  /** For somebody whose account is deleted, however this device has learned of it. */
  leaveDeleted(): void {
    if (!this.isAuthenticated) return;
    void this.logout();
    this.deletions.send();
  }

  /** Ends the login on this device at once, and on the server as soon as it answers. */
  async logout(): Promise<void> {
    this.sendOff();
    this.ownerId = undefined;
    await this.endLogin();
  }

  /**
   * For a login that the server has ended: whoever logs in again finds all that they hadn't sent yet. Leaves the
   * device's login alone if that isn't the one with `refusedToken`: this tab has yet to hear of it.
   */
  async endLogin(refusedToken?: string): Promise<void> {
    this.become(undefined);
    await this.#changes.run(STORE_KEY, async () => {
      const kept = refusedToken && (await readLogin());
      if (kept && kept.token !== refusedToken) return;
      await Promise.all([secureStore.delete(STORE_KEY), hostedLogin.signOut()]);
    });
    this.storeChanges.send();
  }

  /** For a tap that only members can make: whether somebody is signed in. A guest is asked to log in. */
  requireLogin(): boolean {
    if (!this.isAuthenticated) this.loginRequests.send();
    return this.isAuthenticated;
  }

  /**
   * For what goes on after the login: whether somebody is signed in, once a guest has logged in or gone
   * back. `next` is where a login leads.
   */
  async login(next: HomeVisit = {}): Promise<boolean> {
    if (!this.isAuthenticated) await loginPage.open(next);
    return this.isAuthenticated;
  }

  /** Throws, with `advice`, unless it is this person who is signed in: requests go out as whoever is. */
  insistOn(personId: string | undefined, advice: string): void {
    if (this.currentUser?.id === personId) return;
    throw new ApiError(this.isAuthenticated ? `账号已切换，${advice}` : "请先登录");
  }

  /**
   * Calls `listener` when somebody signs in or out, or their login runs out, until the returned function
   * is called.
   */
  onPersonChange(listener: () => void): () => void {
    return reaction(
      () => this.currentUser?.id,
      () => listener(),
    );
  }

  /** Calls `listener` when the pages of whoever opened them are theirs no more. */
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
      // The server hears that the former login has ended.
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

  /** Where the service refuses, the old token stays: the API's refusal of it ends the login. */
  private async renew(login: Login): Promise<string> {
    const refreshToken = hostedLogin.currentSession?.refresh_token;
    if (!refreshToken) return login.token;
    try {
      const hosted = await hostedLogin.signIn(refreshToken);
      await this.#changes.run(STORE_KEY, async () => {
        if (this.current !== login) return;
        const renewed = { ...login, ...hostedBearer(hosted) };
        // Before anything is waited for: a logout meanwhile has the last word.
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

  /** Has the device forget whoever is signed in, unless the newcomer is the same person. */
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

/** The login that the device keeps. */
async function readLogin(): Promise<Login | undefined> {
  const stored = await secureStore.read(STORE_KEY);
  return stored === undefined ? undefined : (JSON.parse(stored) as Login);
}

async function keep(login: Login, hosted: HostedSignIn): Promise<void> {
  await secureStore.write(STORE_KEY, JSON.stringify(login));
  await hosted.establish();
}

export const session = new Session();
