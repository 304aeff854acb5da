/*
 * Sends a person's account actions to the server: blocking, profile edits, sharing and deletion.
 * Camel-case arguments are mapped to the server's field names, and replies about shares are read
 * back into small records. Calls that may be repeated go through `askTwice`; deletion also ends
 * the local session, but only once the account is known to be gone.
 */
import type { Decision } from "../kernel/Decision";
import { RecordReader } from "../kernel/RecordReader";
import { ApiError, isOfDeleted } from "./ApiError";
import { type AnalyticsEventTrackParams, resolveEventTrackParams } from "./analytics";
import { askTwice } from "./askTwice";
import { perform, request } from "./request";
import { session } from "./Session";

/**
 * The numbers the server takes for each kind of shared thing.
 */
const SHARE_TYPES = { post: 1, person: 2, activity: 3 };

/** Who shares what, for the query of a shared link. */
interface ShareMark {
  readonly userId?: string;
  readonly userCode?: string;
  readonly shareId?: string;
  readonly shareType?: string;
}

export interface SharedPost {
  readonly url?: string;
  readonly title?: string;
  readonly description?: string;
}

export async function blockUser(userId: string): Promise<void> {
  // Blocking the same person twice leaves them just as blocked, which `askTwice` needs.
  await askTwice(() => perform("POST", "/api/v1/user/block", { body: { r_user_id: userId } }));
}

export async function postUserInfoChange(changes: {
  name?: string;
  avatarUrl?: string;
}): Promise<void> {
  const { name, avatarUrl } = changes;
  // The name goes out under two keys. A field the caller leaves out stays undefined here, and the
  // profile keeps its old value for it.
  const body = { name, user_name: name, user_head_url: avatarUrl };
  await perform("POST", "/api/v1/user/change", { body });
}

export async function postUserUpdateInfo(changes: {
  bio?: string;
  backgroundUrl?: string;
  /** The province of the phone's IP address. */
  region?: string;
}): Promise<void> {
  const { bio, backgroundUrl, region } = changes;
  // Values pass through untouched, so a bio of "" clears the signature while undefined leaves it
  // alone. Replacing empty text by undefined here would make clearing impossible.
  const body = { user_bio: bio, user_back_url: backgroundUrl, ip_address: region };
  await perform("POST", "/api/v1/user/update/info", { body });
}

/** Browsers let a page share only shortly after a tap, so this call must not take long. */
const SHARE_TIMEOUT_MS = 3000;

export async function share(
  shareId: string,
  shareType: keyof typeof SHARE_TYPES,
): Promise<ShareMark> {
  const body = { share_id: shareId, share_type: SHARE_TYPES[shareType] };
  const record = new RecordReader(
    await request("POST", "/api/v1/user/share", { body, timeoutMs: SHARE_TIMEOUT_MS }),
  );
  return {
    userId: record.filledText("user_id"),
    userCode: record.filledText("user_code"),
    shareId: record.filledText("share_id"),
    shareType: record.filledText("share_type"),
  };
}

export async function sharePost(
  postId: string,
  event: AnalyticsEventTrackParams,
): Promise<SharedPost> {
  const body = { post_id: postId, event_track_params: resolveEventTrackParams(event) };
  const record = new RecordReader(await request("POST", "/api/v1/user/share/post", { body }));
  return {
    url: record.filledText("share_url", "url", "link", "h5_url", "shareLink"),
    title: record.filledText("title"),
    description: record.filledText("desc", "description", "content"),
  };
}

export async function deleteAccount(once: Decision): Promise<void> {
  try {
    // Both attempts carry the same `once`, so the second is a repeat of one decision and not a new
    // one.
    await askTwice(() => request("POST", "/api/v1/user/delete", { body: {}, once }));
  } catch (failure) {
    // A reply that tells of a deleted account counts as success: the first attempt may have worked
    // and lost its answer, so that the second finds the account gone. Other failures are thrown
    // on, and the session stays.
    if (!(failure instanceof ApiError) || !isOfDeleted(failure.reply)) throw failure;
  }
  // Must come after the request, since a failed deletion has to leave the person signed in.
  session.leaveDeleted();
}
