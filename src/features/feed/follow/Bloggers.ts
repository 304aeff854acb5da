/*
 * Holds the bloggers of the signed-in person: first those from the phone's cache, then the
 * server's answer, which is written back to it. If that answer leaves nobody, a second request
 * finds out whether the person follows anyone. Both requests compare the storage key before and
 * after the wait, so an answer meant for a former user is dropped.
 */
import { makeAutoObservable, observableRef, runInAction } from "mobx";
import {
  type FollowUser,
  getFollowingList,
  getRecommendedBloggerList,
} from "../../../api/peopleLists";
import { session } from "../../../api/Session";
import { bestEffort } from "../../../kernel/bestEffort";
import { GStorage } from "../../../storage/GStorage";
import { ownedKey } from "../../../storage/owned";

const key = () => ownedKey("home_followed_bloggers_v1", session.currentUser?.id);
const kept = () =>
  session.isAuthenticated ? GStorage.localCache.get<readonly FollowUser[]>(key(), []) : [];

/** The phone stores `people`, so that they show at once. */
export class Bloggers {
  people = kept();
  /** Whether the person follows anybody at all. Only loaded if `people` is empty. */
  followsSomebody: boolean | undefined = undefined;

  constructor() {
    // `people` is replaced as a whole and not changed in place, so tracking the reference is
    // enough.
    makeAutoObservable(this, { people: observableRef });
  }

  async show(): Promise<void> {
    this.people = kept();
    this.followsSomebody = undefined;
    await this.refresh();
  }

  async refresh(): Promise<void> {
    if (!session.isAuthenticated) return;
    const owner = key();
    const people = await getRecommendedBloggerList().catch(() => undefined);
    // A failed request leaves the present `people` as they are.
    if (!people || owner !== key()) return;
    this.take(people.filter(({ id, name }) => id && name));
    if (this.people.length === 0) await this.lookForSilentOnes(owner);
  }

  private async lookForSilentOnes(owner: string): Promise<void> {
    const followed = await getFollowingList(1).catch(() => undefined);
    if (!followed || owner !== key()) return;
    // Code after an `await` is no longer in the action that began it, hence `runInAction`.
    runInAction(() => (this.followsSomebody = followed.items.length > 0));
  }

  private take(people: readonly FollowUser[]): void {
    this.people = people;
    bestEffort(GStorage.localCache.put(key(), people));
  }
}
