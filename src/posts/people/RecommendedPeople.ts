/*
 * Holds the people suggested in one place of the app, without those whom the signed-in person
 * dismissed there. `show` loads them if there are none or the last load failed. `dismiss` stores
 * the id, takes the person off the list and calls `show`, so the list is filled again once it is
 * empty.
 */
import { follows } from "../../api/follow";
import { type FollowUser, getFollowedRecommendList } from "../../api/peopleLists";
import { type Page, PagedList } from "../../kernel/PagedList";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";

const KEYS = {
  follows: "follow_dismissed_recommend_users_v1",
  newFans: "new_fans_dismissed_recommend_users_v1",
};

type SuggestionPlace = keyof typeof KEYS;

interface Wish {
  place: SuggestionPlace;
  /** The most people to suggest. Without a limit, one page of them. */
  size?: number;
  /** The name for people without one. Without `nameless`, they are left out. */
  nameless?: string;
}

export class RecommendedPeople {
  readonly list: PagedList<FollowUser>;
  readonly #place: SuggestionPlace;

  constructor(wish: Wish = { place: "follows" }) {
    this.#place = wish.place;
    this.list = new PagedList(() => fetchPeople(wish));
  }

  async show(): Promise<void> {
    if (this.list.items.length === 0 || this.list.hasFailed) await this.list.refresh();
  }

  dismiss({ id }: FollowUser): void {
    const add = (ids: string[] = []) => [...new Set([...ids, id])];
    // The id is stored before `show` runs, because a new load filters by the stored ids. The Set
    // keeps an id from being stored twice: "b" added to ["a", "b"] changes nothing.
    bestEffort(GStorage.localCache.change(keyFor(this.#place), add));
    this.list.remove(id);
    void this.show();
  }

  dropFollowed(): void {
    for (const { id } of this.list.items) if (follows.isOn(id)) this.list.remove(id);
  }
}

/**
 * Filters after fetching, so fewer than `size` can be left: of 10 people with 3 dismissed, 7
 * remain. Without a `size`, `slice(0, undefined)` keeps them all.
 */
async function fetchPeople({ place, size, nameless = "" }: Wish): Promise<Page<FollowUser>> {
  const { items } = await getFollowedRecommendList(1, size);
  const dismissed = GStorage.localCache.get<string[]>(keyFor(place), []);
  const suggested = items
    .map((person) => ({ ...person, name: person.name || nameless }))
    .filter(({ id, name }) => id && name && !dismissed.includes(id));
  return { items: suggested.slice(0, size), hasMore: false };
}

/**
 * Reads the user at each call, so after a change of account the other person's dismissals apply.
 */
const keyFor = (place: SuggestionPlace) => ownedKey(KEYS[place], session.currentUser?.id);
