/*
 * Changes the signed-in person's profile on the server and brings the app's own copy in line.
 * `doSurely` gets three parts: how to look at the profile, how to send the change, and how to tell
 * from a profile that the change is there. What it returns is then stored along with the values
 * that were asked for.
 */
import { postUserInfoChange, postUserUpdateInfo } from "../api/account";
import { doSurely } from "../api/doSurely";
import { session } from "../api/Session";
import { getUserInfoAll, type UserProfile } from "../api/users";
import { type Changes, loginProfile, ownProfile } from "./ownProfile";

export async function changeOwnProfile(changes: Changes): Promise<void> {
  // Noted before the first wait, so the results are filed under the person who made the change
  // even if another signs in meanwhile.
  const ownerId = session.currentUser?.id;
  const fields = Object.keys(changes) as (keyof Changes)[];
  const told = await doSurely({
    look: () => getUserInfoAll(),
    act: async (known) => {
      const present = known ?? (await getUserInfoAll());
      // Shows the server's profile first, since another device may have just changed it.
      ownProfile.take(present, ownerId);
      await send(changes, ownProfile.of(ownerId) ?? present);
      return present;
    },
    // Every changed field must match. If name and bio were changed and only the name is there,
    // this gives `undefined`.
    resultBetween: (_, present) =>
      fields.every((field) => present[field] === changes[field]) ? present : undefined,
  });
  // Entries for fields not changed now are kept, and those for changed fields are replaced. After
  // a change of the bio, an older entry for the name stays and the bio has just the new one.
  const saved = ownProfile.of(ownerId)?.saved ?? [];
  const others = saved.filter(([field]) => !fields.includes(field));
  const fresh = fields.map((field) => [field, told[field], changes[field]!] as const);
  ownProfile.take(told, ownerId, [...others, ...fresh]);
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
