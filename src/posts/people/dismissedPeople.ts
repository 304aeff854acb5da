import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";

/** Each place that suggests people remembers for itself who was sent away. */
const KEYS = {
  follows: "follow_dismissed_recommend_users_v1",
  newFans: "new_fans_dismissed_recommend_users_v1",
};

export type SuggestionPlace = keyof typeof KEYS;

const key = (place: SuggestionPlace) => ownedKey(KEYS[place], session.currentUser?.id);

/** The signed-in person doesn't want to be shown somebody any more. */
export function dismissPerson(userId: string, place: SuggestionPlace): void {
  // Without room on the disk it holds until the app closes.
  const add = (ids: string[] = []) => [...new Set([...ids, userId])];
  bestEffort(GStorage.localCache.change(key(place), add));
}

export function withoutDismissed<T extends { readonly id: string }>(
  people: readonly T[],
  place: SuggestionPlace,
): T[] {
  const dismissed = new Set(GStorage.localCache.get<string[]>(key(place), []));
  return people.filter(({ id }) => !dismissed.has(id));
}
