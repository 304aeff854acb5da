import { postUserUpdateInfo } from "../api/account";
import { fetchCurrentProvince } from "../api/region";
import { session } from "../api/Session";
import { isFresh, now } from "../kernel/clock";
import type { Scope } from "../kernel/Scope";
import { GStorage } from "../storage/GStorage";
import { followPerson } from "./followPerson";

const KEY = "launchCity";
const FRESH_MS = 20_000;

/**
 * Finds the province of the phone's IP address, and saves it in the person's profile. New posts and comments
 * name it, too.
 */
class LaunchIpRegion {
  private foundAt = -Infinity;

  start(scope: Scope): void {
    followPerson(scope, {
      changed: () => void this.find(scope),
      returned: () => {
        if (!isFresh(this.foundAt, FRESH_MS)) void this.find(scope);
      },
    });
    scope.add(() => void GStorage.localCache.delete(KEY));
  }

  /** Empty if unknown. */
  get province(): string {
    return GStorage.localCache.get(KEY, "");
  }

  private async find(scope: Scope): Promise<void> {
    try {
      const province = await fetchCurrentProvince();
      if (!province || scope.ended) return;
      this.foundAt = now();
      await GStorage.localCache.put(KEY, province);
      if (session.isAuthenticated) await postUserUpdateInfo({ region: province });
    } catch {
      // A later return to the app tries again.
    }
  }
}

export const launchIpRegion = new LaunchIpRegion();
