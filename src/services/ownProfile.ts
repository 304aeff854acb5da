import { makeAutoObservable } from "mobx";
import { postUserInfoChange, postUserUpdateInfo } from "../api/account";
import { doSurely } from "../api/doSurely";
import { followChanges } from "../api/follow";
import { hostedLogin } from "../api/HostedLogin";
import type { Person } from "../api/Person";
import { isMe, ownProfileKey } from "../api/isMe";
import { session } from "../api/Session";
import { getUserInfoAll, type UserProfile } from "../api/users";
import { bestEffort } from "../kernel/bestEffort";
import { RecordReader } from "../kernel/RecordReader";
import { GStorage } from "../storage/GStorage";

type Changes = Partial<Pick<UserProfile, "name" | "avatarUrl" | "bio" | "backgroundUrl">>;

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
  get current(): UserProfile | undefined {
    const id = session.currentUser?.id;
    return id === undefined ? undefined : GStorage.localCache.get(ownProfileKey(id));
  }

  async refresh(): Promise<void> {
    const ownerId = session.currentUser?.id;
    if (ownerId === undefined) return;
    const turn = ++this.#latest;
    try {
      const profile = await getUserInfoAll();
      if (turn === this.#latest) this.keep(profile, ownerId);
    } catch (error) {
      if (turn === this.#latest) this.fail(error);
    }
  }

  async change(changes: Changes): Promise<void> {
    const ownerId = session.currentUser?.id;
    const profile = await doSurely({
      look: () => getUserInfoAll(),
      act: async (known) => {
        const present = known ?? (await getUserInfoAll());
        // Shows the server's profile first, since another device may have just changed it.
        this.keep(present, ownerId);
        await send(changes, present);
        return { ...present, ...changes };
      },
      resultBetween: (_, present) => (has(present, changes) ? present : undefined),
    });
    this.#latest++;
    this.keep(profile, ownerId);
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

  private keep(profile: UserProfile, ownerId: string | undefined): void {
    this.confirmedId = profile.id;
    this.error = undefined;
    this.store(profile, ownerId);
  }

  private fail(error: unknown): void {
    this.error = error;
  }

  /** Stores the profile under the login service's id, which may differ from the profile's. */
  private store(profile: UserProfile, ownerId: string | undefined): void {
    bestEffort(GStorage.localCache.put(ownProfileKey(ownerId), profile));
  }
}

/** A server may take name and picture only together, so the unchanged one goes along. */
async function send(changes: Changes, present: UserProfile): Promise<void> {
  const { name, avatarUrl, bio, backgroundUrl } = changes;
  const known = loginProfile();
  if (name !== undefined || avatarUrl !== undefined)
    await postUserInfoChange({
      name: name ?? (present.name || known.name),
      avatarUrl: avatarUrl ?? (present.avatarUrl || known.avatarUrl),
    });
  if (bio !== undefined || backgroundUrl !== undefined)
    await postUserUpdateInfo({ bio, backgroundUrl });
}

const has = (profile: UserProfile, changes: Changes) =>
  Object.entries(changes).every(([field, value]) => profile[field as keyof Changes] === value);

/** The signed-in person's name and picture, as the login service has them. */
export function loginProfile(): { name: string; avatarUrl: string } {
  const known = new RecordReader(hostedLogin.currentSession?.user.user_metadata);
  return {
    name: known.filledText("name") ?? "",
    avatarUrl: known.filledText("avatar_url", "user_head_url") ?? "",
  };
}

export const ownProfile = new OwnProfile();
