import { makeAutoObservable } from "mobx";
import type { FollowUser, PeoplePage } from "../../../api/follow";
import { PagedList } from "../../../kernel/PagedList";

export class PeopleList {
  readonly people: PagedList<FollowUser>;
  total: number | undefined = undefined;
  keyword = "";
  readonly #expected = new Set<string>();

  constructor(fetchPage: (page: number) => Promise<PeoplePage>) {
    this.people = new PagedList(async (page) => {
      const answer = await fetchPage(page);
      if (page === 1) this.#expected.clear();
      this.count(answer.total);
      return answer;
    });
    makeAutoObservable(this);
  }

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

  /** Notes a person who belongs to the list but isn't loaded yet. */
  expect(id: string): void {
    this.#expected.add(id);
  }

  drop(id: string): void {
    if (this.#expected.delete(id)) return;
    this.people.remove(id);
    if (this.total) this.count(this.total - 1);
  }

  has(id: string): boolean {
    return this.people.items.some((person) => person.id === id);
  }

  private count(total: number | undefined): void {
    this.total = total;
  }
}
