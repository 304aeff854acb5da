import { makeAutoObservable } from "mobx";
import {
  type FollowChange,
  type FollowUser,
  follows,
  getFollowedRecommendList,
  getFollowerList,
  getFollowingList,
  followChanges,
  updateFollowedRemarkName,
} from "../../../api/follow";
import { session } from "../../../api/Session";
import { Scope } from "../../../kernel/Scope";
import { lostPeople } from "../../../posts/people/lostPeople";
import { RecommendedPeople } from "../../../posts/people/RecommendedPeople";
import { announceFollow } from "../../../posts/people/toggleFollow";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { PeopleList } from "./PeopleList";

export const FOLLOW_TABS = { following: 0, fans: 1, recommended: 2 } as const;

/** Whom the signed-in person follows, who follows them, and whom they may like to. */
export class FollowListController {
  readonly scope = new Scope();
  readonly following = new PeopleList(getFollowingList);
  readonly fans = new PeopleList(getFollowerList);
  readonly recommended = new PeopleList(getFollowedRecommendList);
  /** A few of the recommended ones, below those who are followed already. */
  readonly suggestions = new RecommendedPeople();
  /** People whose follow mark is on its way: a second tap means the same. */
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

  /** The one on show. */
  get list(): PeopleList {
    return this.lists[this.tab]!;
  }

  select(tab: number): void {
    this.list.search("");
    this.tab = tab;
    void this.show();
  }

  /** Pulled down by a finger. */
  async refresh(): Promise<void> {
    await this.list.people.refresh();
    if (this.tab === FOLLOW_TABS.following) void this.suggestions.list.refresh();
  }

  /** Says how it went: on the list of the followed ones the row goes. */
  async toggleFollow({ id, name }: FollowUser): Promise<void> {
    if (this.#changing.has(id) || !session.requireLogin()) return;
    const on = !follows.isOn(id);
    this.#changing.add(id);
    await announceFollow({ userId: id, name }, on);
    this.#changing.delete(id);
  }

  async rename({ id, tieId }: FollowUser, remarkName: string): Promise<void> {
    if (!remarkName) return CustomSnackBar.showCenterToast("备注名不能为空");
    try {
      await updateFollowedRemarkName(tieId, remarkName);
    } catch {
      return CustomSnackBar.showCenterToast("更新备注名失败，请重试");
    }
    for (const { people } of this.lists) people.update(id, (person) => ({ ...person, remarkName }));
    CustomSnackBar.showCenterToast("备注名已更新");
  }

  /** For the list that comes into sight, or somebody who comes back to it. */
  async show(): Promise<void> {
    if (this.tab !== FOLLOW_TABS.recommended && !session.isAuthenticated) return;
    await this.list.people.catchUp();
    if (this.tab !== FOLLOW_TABS.following) return;
    // They are on the list above by now.
    this.suggestions.dropFollowed();
    void this.suggestions.show();
  }

  private restart(): void {
    for (const { people } of this.lists) people.clear();
    this.suggestions.list.clear();
    void this.show();
  }

  private dropEverywhere(id: string): void {
    for (const list of this.lists) if (list.has(id)) list.drop(id);
    this.suggestions.list.remove(id);
  }

  /** Also from pages above this one. */
  private takeChange({ userId, isFollowed }: FollowChange): void {
    if (isFollowed) this.following.expect(userId);
    else this.following.drop(userId);
  }
}
