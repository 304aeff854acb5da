/*
 * Keeps one list of people with its total and search keyword. Each fetched page also renews the
 * total, which can then be adjusted by one without a load.
 */
import { makeAutoObservable } from "mobx";
import type { FollowUser, PeoplePage } from "../../../api/peopleLists";
import { PagedList } from "../../../kernel/PagedList";

export class PeopleList {
  readonly people: PagedList<FollowUser>;
  total: number | undefined = undefined;
  keyword = "";

  constructor(fetchPage: (page: number) => Promise<PeoplePage>) {
    // Runs after the constructor, when `count` is already a MobX action, so the total may be set
    // after an `await`.
    this.people = new PagedList(async (page) => {
      const answer = await fetchPage(page);
      this.count(answer.total);
      return answer;
    });
    makeAutoObservable(this);
  }

  /**
   * Searches the loaded people only. " old chen" becomes "old chen" and finds "Old CHEN"; a blank
   * keyword keeps everyone.
   */
  matching(people: readonly FollowUser[]): readonly FollowUser[] {
    const wanted = this.keyword.trim().toLowerCase();
    if (!wanted) return people;
    return people.filter((person) =>
      [person.remarkName, person.name, person.bio].some((text) =>
        text.toLowerCase().includes(wanted),
      ),
    );
  }

  search(keyword: string): void {
    this.keyword = keyword;
  }

  /** Counts a person who belongs to the list, but shows them only once it is loaded again. */
  expectOne(): void {
    if (this.total !== undefined) this.count(this.total + 1);
  }

  drop(id: string): void {
    this.people.remove(id);
    // An unknown total stays unknown, and 0 stays 0.
    if (this.total) this.count(this.total - 1);
  }

  has(id: string): boolean {
    return this.people.items.some((person) => person.id === id);
  }

  private count(total: number | undefined): void {
    this.total = total;
  }
}
