import { makeAutoObservable } from "mobx";
import { isPassing } from "../api/ApiError";
import { appUserIdKey } from "../api/isMe";
import { notedAppUserId, resolveAppUserId } from "../api/resolveAppUserId";
import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import type { Scope } from "../kernel/Scope";
import { onServersReturn } from "../platform/serversReturn";
import { GStorage } from "../storage/GStorage";

/** The signed-in person's id for the socket and for direct messages. The login service may use another id. */
class AppUser {
  constructor() {
    makeAutoObservable(this);
  }

  /** Stored on the phone, so that later starts needn't wait for the server. */
  get id(): string | undefined {
    const accountId = session.currentUser?.id;
    return accountId && GStorage.localCache.get<string>(appUserIdKey(accountId));
  }

  start(scope: Scope): void {
    scope.add(session.onPersonChange(() => void this.#resolve(scope)));
    void this.#resolve(scope);
  }

  async #resolve(scope: Scope): Promise<void> {
    const accountId = session.currentUser?.id;
    if (!accountId) return;
    const key = appUserIdKey(accountId);
    const fallback = notedAppUserId() ?? accountId;
    const keep = (id = fallback) => bestEffort(GStorage.localCache.put(key, id));
    try {
      keep(await resolveAppUserId());
    } catch (failure) {
      if (!GStorage.localCache.get(key)) keep();
      if (isPassing(failure)) scope.add(onServersReturn(() => void this.#resolve(scope)));
    }
  }
}

export const appUser = new AppUser();
