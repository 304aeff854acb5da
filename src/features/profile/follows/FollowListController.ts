/*
 * Holds the state behind three lists of people: followed ones, fans and recommendations. Pages are
 * fetched through `#fetch`, which puts the remarks given here over those from the server. Follow
 * changes come back through `followChanges`, whoever made them, so `toggleFollow` leaves the lists
 * alone and `takeChange` adjusts them. `onOpen` starts the first load and the listeners, which
 * last until `scope` ends.
 */
import { makeAutoObservable } from "mobx";
import { type FollowChange, follows, followChanges } from "../../../api/follow";
import {
  type FollowUser,
  type PeoplePage,
  getFollowedRecommendList,
  getFollowerList,
  getFollowingList,
  updateFollowedRemarkName,
} from "../../../api/peopleLists";
import { session } from "../../../api/Session";
import { Scope } from "../../../kernel/Scope";
import { lostPeople } from "../../../posts/people/lostPeople";
import { RecommendedPeople } from "../../../posts/people/RecommendedPeople";
import { announceFollow } from "../../../posts/people/toggleFollow";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { PeopleList } from "./PeopleList";

/**
 * The values are indexes into `lists`, and the page's titles follow the same order.
 */
export const FOLLOW_TABS = { following: 0, fans: 1, recommended: 2 } as const;

export class FollowListController {
  readonly scope = new Scope();
  /** The names given on this page, by person. Some servers go on sending the former ones. */
  readonly #remarks = new Map<string, string>();
  readonly following = new PeopleList((page) => this.#fetch(getFollowingList, page));
  readonly fans = new PeopleList((page) => this.#fetch(getFollowerList, page));
  readonly recommended = new PeopleList((page) => this.#fetch(getFollowedRecommendList, page));
  /** Recommended people, shown below the list of followed ones. */
  readonly suggestions = new RecommendedPeople();
  /**
   * People whose follow request is still running. A further tap on one of them is ignored.
   */
  readonly #changing = new Set<string>();

  constructor(public tab: number) {
    makeAutoObservable(this);
  }

  onOpen(): void {
    const { scope } = this;
    void this.show();
    scope.add(followChanges.listen((change) => this.takeChange(change)));
    scope.add(lostPeople.listen((id) => this.dropEverywhere(id)));
    scope.add(session.onPersonChange(() => this.restart()));
  }

  get lists(): readonly PeopleList[] {
    return [this.following, this.fans, this.recommended];
  }

  get list(): PeopleList {
    return this.lists[this.tab]!;
  }

  /**
   * The search is cleared before `tab` changes, since `list` depends on it and would otherwise be
   * the new list.
   */
  select(tab: number): void {
    this.list.search("");
    this.tab = tab;
    void this.show();
  }

  async refresh(): Promise<void> {
    await this.list.people.refresh();
    if (this.tab === FOLLOW_TABS.following) void this.suggestions.list.refresh();
  }

  async toggleFollow({ id, name }: FollowUser): Promise<void> {
    if (this.#changing.has(id) || !session.requireLogin()) return;
    const on = !follows.isOn(id);
    this.#changing.add(id);
    await announceFollow({ userId: id, name }, on);
    this.#changing.delete(id);
  }

  /**
   * The server knows the relation by `tieId`, while the lists and `#remarks` go by `id`. The
   * remark must be stored before the rows are updated, because `#renamed` reads it from there. If
   * the request fails, neither changes.
   */
  async rename({ id, tieId }: FollowUser, remarkName: string): Promise<void> {
    if (!remarkName) return CustomSnackBar.showCenterToast("备注名不能为空");
    try {
      await updateFollowedRemarkName(tieId, remarkName);
    } catch {
      return CustomSnackBar.showCenterToast("更新备注名失败，请重试");
    }
    this.#remarks.set(id, remarkName);
    for (const { people } of this.lists) people.update(id, this.#renamed);
    CustomSnackBar.showCenterToast("备注名已更新");
  }

  /**
   * Guests get recommendations only. The tab is checked again after the wait, because the user may
   * have switched by then, and the suggestions belong to the followed people.
   */
  async show(): Promise<void> {
    if (this.tab !== FOLLOW_TABS.recommended && !session.isAuthenticated) return;
    await this.list.people.catchUp();
    if (this.tab !== FOLLOW_TABS.following) return;
    this.suggestions.dropFollowed();
    void this.suggestions.show();
  }

  async #fetch(fetch: (page: number) => Promise<PeoplePage>, page: number): Promise<PeoplePage> {
    const answer = await fetch(page);
    return { ...answer, items: answer.items.map(this.#renamed) };
  }

  /**
   * An arrow function, so that it keeps `this` when it is passed to `map` and `update`.
   */
  readonly #renamed = (person: FollowUser): FollowUser => ({
    ...person,
    remarkName: this.#remarks.get(person.id) ?? person.remarkName,
  });

  private restart(): void {
    this.#remarks.clear();
    for (const { people } of this.lists) people.clear();
    this.suggestions.list.clear();
    void this.show();
  }

  /**
   * `drop` lowers the total even for a person who isn't loaded, so `has` is asked first. Otherwise
   * one lost person would lower all three totals.
   */
  private dropEverywhere(id: string): void {
    for (const list of this.lists) if (list.has(id)) list.drop(id);
    this.suggestions.list.remove(id);
  }

  /**
   * A new follow carries just an id here, not a whole row, so it is counted now and shown after
   * the next load.
   */
  private takeChange({ userId, isFollowed }: FollowChange): void {
    if (isFollowed) this.following.expectOne();
    else this.following.drop(userId);
  }
}
