import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";

const key = () => ownedKey("follow_dismissed_recommend_users_v1", session.currentUser?.id);
const dismissedIds = () => GStorage.localCache.get<string[]>(key(), []);

/** The signed-in person doesn't want to be shown somebody any more. */
export function dismissPerson(userId: string): void {
  // Without room on the disk it holds until the app closes.
  const add = (ids: string[] = []) => [...new Set([...ids, userId])];
  bestEffort(GStorage.localCache.change(key(), add));
}

export function withoutDismissed<T extends { readonly id: string }>(people: readonly T[]): T[] {
  const dismissed = new Set(dismissedIds());
  return people.filter(({ id }) => !dismissed.has(id));
}
