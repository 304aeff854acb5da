import { makeAutoObservable } from "mobx";
import { followChanges } from "../api/follow";
import { hostedLogin } from "../api/HostedLogin";
import type { Person } from "../api/Person";
import { isMe, ownProfileKey } from "../api/isMe";
import { session } from "../api/Session";
import type { UserProfile } from "../api/users";
import { bestEffort } from "../kernel/bestEffort";
import { GStorage } from "../storage/GStorage";

export type Changes = Partial<Pick<UserProfile, "name" | "avatarUrl" | "bio" | "backgroundUrl">>;

type SavedChange = readonly [field: keyof Changes, former: string, saved: string];

interface OwnRecord extends UserProfile {
  /** Changes that hold as long as the server goes on sending the former values. */
  readonly saved?: readonly SavedChange[];
}

/** The most characters in a name. An emoji counts as one. */
export const LONGEST_NAME = 32;

class OwnProfile {
  /** The id in the last profile that the server has sent. */
  private confirmedId: string | undefined = undefined;
  error: unknown = undefined;
  /** Counts requests and changes, so that an outdated answer can be dropped. */
  #latest = 0;

  constructor() {
    makeAutoObservable(this);
    followChanges.listen(({ isFollowed }) => this.countFollow(isFollowed ? 1 : -1));
  }

  /** The profile stored on the phone, which can be shown at once. */
  get current(): OwnRecord | undefined {
    return this.of(session.currentUser?.id);
  }

  of(loginId: string | undefined): OwnRecord | undefined {
    return loginId === undefined ? undefined : GStorage.localCache.get(ownProfileKey(loginId));
  }

  async refresh(): Promise<void> {
    if (!session.isAuthenticated) return;
    const turn = ++this.#latest;
    try {
      const { getUserInfoAll } = await import("../api/users");
      const ownerId = session.currentUser?.id;
      if (ownerId === undefined) return;
      const profile = await getUserInfoAll();
      if (turn === this.#latest) this.take(profile, ownerId);
    } catch (error) {
      if (turn === this.#latest) this.fail(error);
    }
  }

  take(told: UserProfile, ownerId: string | undefined, changes = this.of(ownerId)?.saved): void {
    const saved = (changes ?? []).filter(([field, former]) => told[field] === former);
    const values = Object.fromEntries(saved.map(([field, , value]) => [field, value]));
    this.#latest++;
    this.confirmedId = told.id;
    this.error = undefined;
    this.store({ ...told, ...values, saved }, ownerId);
  }

  /** For the person's own posts and comments, which may have been loaded with an older name or picture. */
  signed<Signed extends { readonly author: Person }>(record: Signed): Signed {
    const { author } = record;
    const { current } = this;
    if (!current || current.id !== this.confirmedId || !isMe(author.id)) return record;
    const { name, avatarUrl } = current;
    return { ...record, author: { ...author, name, avatarUrl } };
  }

  private countFollow(change: 1 | -1): void {
    const { current } = this;
    if (!current) return;
    this.#latest++;
    const followingCount = Math.max(0, current.followingCount + change);
    this.store({ ...current, followingCount }, session.currentUser?.id);
  }

  private fail(error: unknown): void {
    this.error = error;
  }

  /** Stores the profile under the login service's id, which may differ from the profile's. */
  private store(profile: OwnRecord, ownerId: string | undefined): void {
    bestEffort(GStorage.localCache.put(ownProfileKey(ownerId), profile));
  }
}

/** The signed-in person's name and picture, as the login service has them. */
export function loginProfile(): { name: string; avatarUrl: string } {
  const { notes } = hostedLogin;
  return {
    name: notes.filledText("name") ?? "",
    avatarUrl: notes.filledText("avatar_url", "user_head_url") ?? "",
  };
}

export const ownProfile = new OwnProfile();
