import { makeAutoObservable, observableRef, reaction } from "mobx";
import { bestEffort } from "../kernel/bestEffort";
import { Broadcast } from "../kernel/Broadcast";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { secureStore } from "../platform/secureStore";
import { type HomeVisit, loginPage } from "./loginPage";
import { hostedLogin, loadHostedLogin } from "./HostedLogin";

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
 * Whoever keeps something personal follows `onPersonChange`.
 */
export class Session {
  private current: Login | undefined = undefined;
  /** Somebody has to log in before what they asked for. */
  readonly loginRequests = new Broadcast<void>();
  /** Somebody is signing out, by their id. A login that ran out is none: they will be back. */
  readonly signOuts = new Broadcast<string>();
  /** The device now keeps another login, or none. */
  readonly storeChanges = new Broadcast<void>();
  /** Changes to what lies on the device, one after the other. */
  readonly #changes = new KeyedQueue();
  #latestSignIn = 0;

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

  /** Takes up the login that the device keeps, from the last run or from another tab. */
  restoreV2AccessToken(): Promise<void> {
    return this.#changes.run(STORE_KEY, async () => {
      const [stored] = await Promise.all([secureStore.read(STORE_KEY), hostedLogin.restore()]);
      this.become(stored === undefined ? undefined : (JSON.parse(stored) as Login));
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
  async signIn(token: string, signal?: AbortSignal): Promise<void> {
    const turn = ++this.#latestSignIn;
    const hosted = await hostedLogin.signIn(token);
    await this.#changes.run(STORE_KEY, async () => {
      signal?.throwIfAborted();
      if (turn !== this.#latestSignIn) throw new Error("已改用其他账号登录");
      const login = { token, user: { id: hosted.user.id, phone: hosted.user.phone } };
      await secureStore.write(STORE_KEY, JSON.stringify(login));
      await hosted.establish();
      this.become(login);
      this.storeChanges.send();
    });
  }

  /** Ends the login that the server refused, unless a newer one has taken its place. */
  handleUnauthorized(refusedToken: string): void {
    if (refusedToken !== this.getAccessToken()) return;
    void this.endLogin();
    this.requireLogin();
  }

  /** Ends the login on this device, whatever the server answers. */
  async logout(): Promise<void> {
    if (this.currentUser) this.signOuts.send(this.currentUser.id);
    await this.endLogin();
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

  /** Calls `listener` when somebody signs in or out, until the returned function is called. */
  onPersonChange(listener: () => void): () => void {
    return reaction(
      () => this.currentUser?.id,
      () => listener(),
    );
  }

  private async endLogin(): Promise<void> {
    this.become(undefined);
    await this.#changes.run(STORE_KEY, () =>
      Promise.all([secureStore.delete(STORE_KEY), hostedLogin.signOut()]),
    );
    this.storeChanges.send();
  }

  private become(login: Login | undefined): void {
    this.current = login;
  }
}

export const session = new Session();
