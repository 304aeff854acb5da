import { makeAutoObservable } from "mobx";
import { postUserInfoChange, postUserUpdateInfo } from "../api/account";
import { doSurely } from "../api/doSurely";
import { followChanges } from "../api/follow";
import type { Person } from "../api/Person";
import { session } from "../api/Session";
import { getUserInfoAll, type UserProfile } from "../api/users";
import { bestEffort } from "../kernel/bestEffort";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import { loginFace } from "./loginFace";

type Changes = Partial<Pick<UserProfile, "name" | "avatarUrl" | "bio" | "backgroundUrl">>;

/** In characters, as people count them. */
export const LONGEST_NAME = 32;

const keyOf = (ownerId: string | undefined) => ownedKey("own_profile", ownerId);

/** The signed-in person's own profile, the same on every page that shows it. */
class OwnProfile {
  /** Whose profile the server has given since the start. What the phone kept from before may be out of date. */
  private confirmedId: string | undefined = undefined;
  /** Why the last refresh brought nothing. */
  error: unknown = undefined;
  /** Counts requests and changes: an answer asked for before the last of them is old. */
  #latest = 0;

  constructor() {
    makeAutoObservable(this);
    followChanges.listen(({ isFollowed }) => this.countFollow(isFollowed ? 1 : -1));
  }

  /** Kept on the phone, so that it shows at once; none before it was first loaded. */
  get current(): UserProfile | undefined {
    const id = session.currentUser?.id;
    return id === undefined ? undefined : GStorage.localCache.get(keyOf(id));
  }

  /** Brings the newest. A failure leaves what is shown. */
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

  /** Resolves once the server has taken the changes, which then show everywhere. */
  async change(changes: Changes): Promise<void> {
    const ownerId = session.currentUser?.id;
    const profile = await doSurely({
      look: () => getUserInfoAll(),
      act: async (known) => {
        const present = known ?? (await getUserInfoAll());
        // Whoever is refused sees why, such as another name that was taken elsewhere.
        this.keep(present, ownerId);
        await send(changes, present);
        return { ...present, ...changes };
      },
      resultBetween: (_, present) => (has(present, changes) ? present : undefined),
    });
    this.#latest++;
    this.keep(profile, ownerId);
  }

  /** A post or comment as it looks by now: one's own may have been loaded before a change. */
  signed<Signed extends { readonly author: Person }>(record: Signed): Signed {
    const { author } = record;
    if (author.id !== this.confirmedId || author.id !== this.current?.id) return record;
    const { name, avatarUrl } = this.current;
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

  /** Under the login's id, which needn't be the profile's. */
  private store(profile: UserProfile, ownerId: string | undefined): void {
    // Without room on the disk it lasts as long as the app is open.
    bestEffort(GStorage.localCache.put(keyOf(ownerId), profile));
  }
}

/** Name and picture go together: the one that stays is sent as it is by now, also on other devices. */
async function send(changes: Changes, present: UserProfile): Promise<void> {
  const { name, avatarUrl, bio, backgroundUrl } = changes;
  const known = loginFace();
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

export const ownProfile = new OwnProfile();
