import type { UserIdentity } from "@supabase/auth-js";
import { makeAutoObservable, runInAction } from "mobx";
import { messageOf } from "../../api/ApiError";
import { hostedLogin } from "../../api/HostedLogin";
import { session } from "../../api/Session";
import { S } from "../../i18n/S";
import { bestEffort } from "../../kernel/bestEffort";
import { OneAtATime } from "../../kernel/OneAtATime";
import { GStorage } from "../../storage/GStorage";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

/** As the login service names them. */
export type Provider = "github" | "twitter";

/** Which provider's page the person was sent to. The app starts anew when they come back. */
const AWAITED_KEY = "awaited_identity";

const LATER = "请稍后重试";

/** The accounts elsewhere that belong to the signed-in person. */
export class ThirdLinkController {
  private identities: readonly UserIdentity[] = [];
  readonly #deeds = new OneAtATime();

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onOpen(): void {
    bestEffort(this.welcomeBack());
  }

  isLinked(provider: Provider): boolean {
    return (
      session.isAuthenticated && this.identities.some((identity) => identity.provider === provider)
    );
  }

  /** Leaves the app for the provider's page, which leads back here. */
  link(provider: Provider): Promise<void> {
    return this.#deeds.run(async () => {
      if (!session.requireLogin()) return;
      const client = await hostedLogin.client();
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
        const identity = this.identities.find((each) => each.provider === provider);
        if (!identity) throw new Error("该账号已解除绑定");
        const { error } = await (await hostedLogin.client()).unlinkIdentity(identity);
        if (error) throw error;
        await this.load();
        CustomSnackBar.showCenterToast(S.unbindSuccess);
      } catch (failure) {
        CustomSnackBar.showCenterToast(S.unbindFailed(messageOf(failure, LATER)));
      }
    });
  }

  /** Whether the link came about is for the service to say, not for the address that led back. */
  private async welcomeBack(): Promise<void> {
    const awaited = GStorage.localCache.get<Provider>(AWAITED_KEY);
    if (awaited) bestEffort(GStorage.localCache.delete(AWAITED_KEY));
    await this.load();
    if (awaited && this.isLinked(awaited)) CustomSnackBar.showCenterToast(S.bindSuccess);
  }

  async load(): Promise<void> {
    if (!session.isAuthenticated) return;
    const { data, error } = await (await hostedLogin.client()).getUserIdentities();
    if (error) throw error;
    runInAction(() => (this.identities = data.identities));
  }
}
