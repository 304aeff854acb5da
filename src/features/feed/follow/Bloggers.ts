import { makeAutoObservable, observableRef, runInAction } from "mobx";
import { type FollowUser, getFollowingList, getRecommendedBloggerList } from "../../../api/follow";
import { session } from "../../../api/Session";
import { bestEffort } from "../../../kernel/bestEffort";
import { GStorage } from "../../../storage/GStorage";
import { ownedKey } from "../../../storage/owned";

const key = () => ownedKey("home_followed_bloggers_v1", session.currentUser?.id);
const kept = () =>
  session.isAuthenticated ? GStorage.localCache.get<readonly FollowUser[]>(key(), []) : [];

/** Those of the followed people who have something to show. The phone keeps them, so that they are there at once. */
export class Bloggers {
  people = kept();
  /** Known only where none of them has anything to show. */
  followsSomebody: boolean | undefined = undefined;

  constructor() {
    makeAutoObservable(this, { people: observableRef });
  }

  async show(): Promise<void> {
    this.people = kept();
    this.followsSomebody = undefined;
    await this.refresh();
  }

  /** A failure leaves those that are there. */
  async refresh(): Promise<void> {
    if (!session.isAuthenticated) return;
    const owner = key();
    const people = await getRecommendedBloggerList().catch(() => undefined);
    if (!people || owner !== key()) return;
    this.take(people.filter(({ id, name }) => id && name));
    if (this.people.length === 0) await this.lookForSilentOnes(owner);
  }

  private async lookForSilentOnes(owner: string): Promise<void> {
    const followed = await getFollowingList(1).catch(() => undefined);
    if (!followed || owner !== key()) return;
    runInAction(() => (this.followsSomebody = followed.items.length > 0));
  }

  private take(people: readonly FollowUser[]): void {
    this.people = people;
    bestEffort(GStorage.localCache.put(key(), people));
  }
}
