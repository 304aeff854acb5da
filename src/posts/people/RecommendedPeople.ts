import { follows, type FollowUser, getFollowedRecommendList } from "../../api/follow";
import { type Page, PagedList } from "../../kernel/PagedList";
import { dismissPerson, type SuggestionPlace, withoutDismissed } from "./dismissedPeople";

interface Wish {
  place: SuggestionPlace;
  /** At most so many; without a limit, as many as come at once. */
  size?: number;
  /** What those without a name are called; otherwise they are left out. */
  nameless?: string;
}

/** People whom the person in front of the phone may like to follow. */
export class RecommendedPeople {
  readonly list: PagedList<FollowUser>;
  readonly #place: SuggestionPlace;

  constructor(wish: Wish = { place: "follows" }) {
    this.#place = wish.place;
    this.list = new PagedList(() => fetchPeople(wish));
  }

  /** Those followed since the list came. */
  get followed(): readonly FollowUser[] {
    return this.list.items.filter(({ id }) => follows.isOn(id));
  }

  /** Begins the list, or goes on with what failed. One that has run empty gets others. */
  async show(): Promise<void> {
    if (this.list.items.length === 0 || this.list.hasFailed) await this.list.refresh();
  }

  dismiss({ id }: FollowUser): void {
    dismissPerson(id, this.#place);
    this.list.remove(id);
    void this.show();
  }

  dropFollowed(): void {
    for (const { id } of this.followed) this.list.remove(id);
  }
}

/** One page is enough for a suggestion; the page for finding people has them all. */
async function fetchPeople({ place, size, nameless = "" }: Wish): Promise<Page<FollowUser>> {
  const { items } = await getFollowedRecommendList(1, size);
  const known = items
    .map((person) => ({ ...person, name: person.name || nameless }))
    .filter(({ id, name }) => id && name);
  return { items: withoutDismissed(known, place).slice(0, size), hasMore: false };
}
