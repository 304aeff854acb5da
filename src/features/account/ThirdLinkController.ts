/*
 * Links the signed-in person's account with outside providers and undoes such links. The list of
 * identities is the one source for what the page shows, and it is loaded anew around each change.
 * Linking leaves the app for the provider's page, so it is finished on the next start: `link`
 * stores the provider, and `welcomeBack` finds it and reports success. Both deeds share one
 * runner.
 */
import type { UserIdentity } from "@supabase/auth-js";
import { makeAutoObservable } from "mobx";
import { messageOf } from "../../api/ApiError";
import { hostedLogin } from "../../api/HostedLogin";
import { session } from "../../api/Session";
import { S } from "../../i18n/S";
import { bestEffort } from "../../kernel/bestEffort";
import { Loaded } from "../../kernel/Loaded";
import { OneAtATime } from "../../kernel/OneAtATime";
import { GStorage } from "../../storage/GStorage";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

export type Provider = "github" | "twitter";

/** Stores which provider is to be linked, because the app starts anew when the person comes back. */
const AWAITED_KEY = "awaited_identity";

const LATER = "请稍后重试";

export class ThirdLinkController {
  readonly #identities = new Loaded(fetchIdentities);
  readonly #deeds = new OneAtATime();

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onOpen(): void {
    bestEffort(this.welcomeBack());
  }

  /**
   * A signed-out person counts as known, with nothing linked, so the page can show its rows
   * without waiting for a list.
   */
  get isKnown(): boolean {
    return !session.isAuthenticated || this.#identities.value !== undefined;
  }

  get error(): unknown {
    return this.#identities.error;
  }

  load(): Promise<void> {
    return this.#identities.refresh();
  }

  /**
   * Also false while the list is still loading, so ask `isKnown` first.
   */
  isLinked(provider: Provider): boolean {
    return session.isAuthenticated && this.find(provider) !== undefined;
  }

  link(provider: Provider): Promise<void> {
    return this.#deeds.run(async () => {
      if (!session.requireLogin()) return;
      const client = await hostedLogin.client();
      // Must be stored before `linkIdentity`, which may take the browser to another page and end
      // this code.
      await GStorage.localCache.put(AWAITED_KEY, provider);
      const options = { redirectTo: window.location.href };
      const { error } = await client.linkIdentity({ provider, options });
      if (error) CustomSnackBar.showCenterToast(`绑定失败：${messageOf(error, LATER)}`);
    });
  }

  unlink(provider: Provider): Promise<void> {
    return this.#deeds.run(async () => {
      if (!session.requireLogin()) return;
      try {
        await this.load();
        // Without this, a failed load would leave an old or empty list to decide what is unlinked.
        // Thrown here, the error ends in the toast below.
        if (this.error) throw this.error;
        const identity = this.find(provider);
        if (!identity) throw new Error("该账号已解除绑定");
        const { error } = await (await hostedLogin.client()).unlinkIdentity(identity);
        // Takes the identity out at once, so the row needn't wait for the list to be loaded again.
        if (!error) this.#identities.set(this.identities.filter((each) => each !== identity));
        await this.load();
        // The account may be unlinked in spite of the error.
        if (error && this.isLinked(provider)) throw error;
        CustomSnackBar.showCenterToast(S.unbindSuccess);
      } catch (failure) {
        CustomSnackBar.showCenterToast(S.unbindFailed(messageOf(failure, LATER)));
      }
    });
  }

  private async welcomeBack(): Promise<void> {
    const awaited = GStorage.localCache.get<Provider>(AWAITED_KEY);
    // Forgotten before the load, whatever its outcome, so that a later visit doesn't report the
    // same link again. If the person gave up at the provider, the identity is missing and no toast
    // appears.
    if (awaited) bestEffort(GStorage.localCache.delete(AWAITED_KEY));
    await this.load();
    if (awaited && this.isLinked(awaited)) CustomSnackBar.showCenterToast(S.bindSuccess);
  }

  private get identities(): readonly UserIdentity[] {
    return this.#identities.value ?? [];
  }

  private find(provider: Provider): UserIdentity | undefined {
    return this.identities.find((identity) => identity.provider === provider);
  }
}

async function fetchIdentities(): Promise<readonly UserIdentity[]> {
  if (!session.isAuthenticated) return [];
  const { data, error } = await (await hostedLogin.client()).getUserIdentities();
  if (error) throw error;
  return data.identities;
}
