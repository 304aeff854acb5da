/*
 * Changes whom the signed-in person follows and tells the rest of the app. A button goes through
 * `follows`, which calls `updateFollowStatus`; that posts the wanted status, settles on the state
 * to believe, and sends it on `followChanges`. Listeners thus hear of a change only once it has
 * settled.
 */
import { Broadcast } from "../kernel/Broadcast";
import { RecordReader } from "../kernel/RecordReader";
import { type AnalyticsEventTrackParams, resolveEventTrackParams } from "./analytics";
import { ApiError } from "./ApiError";
import { createOwnToggle } from "./createOwnToggle";
import { isMe } from "./isMe";
import { markSurely } from "./markSurely";
import { type Person, readPerson, tieIn } from "./Person";
import { request } from "./request";

export interface FollowChange {
  readonly userId: string;
  readonly isFollowed: boolean;
}

export const follows = createOwnToggle("followed_people", updateFollowStatus);

/** Call this before a request for people, and the returned function with the people in the answer. */
export function askForFollows(): (people: readonly Person[]) => void {
  const learn = follows.ask();
  return (people) => learn(people.map(({ id, isFollowed }) => [id, isFollowed]));
}

export const followChanges = new Broadcast<FollowChange>();

/** Buttons use `follows` instead, which calls this. */
export async function updateFollowStatus(
  userId: string,
  status: boolean,
  event: AnalyticsEventTrackParams,
): Promise<boolean> {
  // Refused before a request is made, for each id by which `isMe` knows the person.
  if (isMe(userId)) throw new ApiError("不能自己关注自己");
  const body = {
    be_user_id: userId,
    status,
    event_track_params: resolveEventTrackParams(event),
  };
  // A `followed_status` in the reply wins over the status asked for, which is used only if the
  // reply tells none.
  const send = async () => {
    const record = new RecordReader(await request("POST", "/api/v1/user/followed", { body }));
    return tieIn(record, "followed_status") ?? status;
  };
  // The last argument reads the state back from the server. If this throws, the broadcast below is
  // skipped, so no listener shows a change that wasn't settled.
  const isFollowed = await markSurely(status, send, () => isFollowedBySelf(userId));
  followChanges.send({ userId, isFollowed });
  return isFollowed;
}

/**
 * Reads the profile of the other person, with the reply's own record as the fallback if there is
 * no inner user record.
 */
async function isFollowedBySelf(be_user_id: string): Promise<boolean | undefined> {
  const body = { is_me: false, be_user_id };
  const record = new RecordReader(await request("POST", "/api/v1/user/info/all", { body }));
  return readPerson(record.inner("user_info", "userInfo").or(record)).isFollowed;
}
