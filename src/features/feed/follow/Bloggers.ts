import { makeAutoObservable, observableRef } from "mobx";
import { type FollowUser, getRecommendedBloggerList } from "../../../api/follow";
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

  constructor() {
    makeAutoObservable(this, { people: observableRef });
  }

  async show(): Promise<void> {
    this.people = kept();
    await this.refresh();
  }

  /** A failure leaves those that are there. */
  async refresh(): Promise<void> {
    if (!session.isAuthenticated) return;
    const owner = key();
    const people = await getRecommendedBloggerList().catch(() => undefined);
    if (people && owner === key()) this.take(people.filter(({ id, name }) => id && name));
  }

  private take(people: readonly FollowUser[]): void {
    this.people = people;
    bestEffort(GStorage.localCache.put(key(), people));
  }
}
