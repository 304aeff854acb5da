import { compareStructural, computed } from "mobx";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import type { Person } from "./Person";
import { hostedLogin } from "./HostedLogin";
import { session } from "./Session";

const NOTED_IDS = ["user_id", "userid", "userId", "im_user_id", "imUserId", "id"];

export const appUserIdKey = (loginId: string) => ownedKey("app_user_id", loginId);
export const ownProfileKey = (loginId: string | undefined) => ownedKey("own_profile", loginId);

const readOwnIds = (): ReadonlySet<string | undefined> => {
  const loginId = session.currentUser?.id;
  if (loginId === undefined) return new Set();
  const { notes } = hostedLogin;
  const { localCache } = GStorage;
  return new Set([
    loginId,
    ...NOTED_IDS.map((name) => notes.filledText(name)),
    localCache.get<string>(appUserIdKey(loginId)),
    localCache.get<Person>(ownProfileKey(loginId))?.id,
  ]);
};

const ownIds = computed(readOwnIds, { equals: compareStructural });

/**
 * Whether an id from a post, a profile or a link is the signed-in person's. Use this instead of
 * `session.currentUser.id`, since the API may know the person by another id than the login service.
 */
export const isMe = (id: string | undefined): boolean => !!id && ownIds.get().has(id);
