import { makeAutoObservable, observableRef } from "mobx";
import { PagedList } from "../../kernel/PagedList";
import { CircleList } from "../../posts/circle/CircleList";
import { CirclePlayer } from "../../posts/circle/CirclePlayer";
import { FeedList } from "../../posts/grid/FeedList";
import { keepCurrent } from "../../posts/keepCurrent";
import { lostPeople } from "../../posts/people/lostPeople";
import { type FoundPerson, searchPostsNew } from "../../posts/calls/search";
import type { CardPlace } from "../../services/analytics/PostCardAnalytics";
import { introducePeople } from "./introducePeople";
import { PEOPLE, type ResultTab, type SearchKind } from "./searchKinds";

export const PLACE: CardPlace = { position: "search" };

/** Each search gets a new object, so that a late answer to the former search can't replace its results. */
export class SearchResults {
  readonly id = crypto.randomUUID();
  people: readonly FoundPerson[] = [];
  readonly allPeople: PagedList<FoundPerson>;
  readonly player = new CirclePlayer(false);

  readonly #kind: SearchKind;
  readonly #lists = new Map<ResultTab, FeedList | CircleList>();
  readonly #endings: (() => void)[];

  constructor(
    readonly keyword: string,
    kind: SearchKind,
  ) {
    this.#kind = kind;
    this.allPeople = new PagedList(async (page) => {
      const answer = await this.#fetch(["user"], page);
      return { items: introducePeople(answer), hasMore: answer.hasMore };
    });
    makeAutoObservable(this, { people: observableRef, player: false });
    this.#endings = [
      keepCurrent(() => [...this.#lists.values()]),
      lostPeople.listen((personId) => this.removePerson(personId)),
    ];
  }

  postsOf(tab: ResultTab): FeedList | CircleList {
    const present = this.#lists.get(tab);
    if (present) return present;
    const list = this.#newList(tab);
    this.#lists.set(tab, list);
    return list;
  }

  /** What screen readers announce. */
  outcomeOf(tab: ResultTab): string | undefined {
    const list = tab === PEOPLE ? this.allPeople : this.postsOf(tab).posts;
    const hasPeople = tab.finds.includes("user") && this.people.length > 0;
    if (list.items.length > 0 || hasPeople) return "已显示搜索结果";
    if (list.hasFailed) return "搜索失败";
    return list.isEmpty ? "搜索结果为空" : undefined;
  }

  close(): void {
    for (const end of this.#endings) end();
    for (const { posts } of this.#lists.values()) posts.clear();
    this.player.clear();
  }

  private takePeople(people: readonly FoundPerson[]): void {
    this.people = people;
  }

  private removePerson(personId: string): void {
    this.people = this.people.filter(({ id }) => id !== personId);
    this.allPeople.remove(personId);
  }

  #newList({ finds }: ResultTab): FeedList | CircleList {
    const fetch = async (page: number) => {
      const answer = await this.#fetch(finds, page);
      if (page === 1 && finds.includes("user")) this.takePeople(introducePeople(answer));
      return answer;
    };
    return this.#kind.where === "home"
      ? new FeedList(() => ({ fetch, isFree: true }))
      : new CircleList(fetch, PLACE, this.player);
  }

  #fetch(tabs: ResultTab["finds"], page: number) {
    const { where, pageSize } = this.#kind;
    return searchPostsNew({ keyword: this.keyword, where, tabs, size: pageSize }, page);
  }
}
