import { session } from "../../api/Session";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";
import type { PublishRequest } from "./PublishRequest";
import type { Trace } from "./withdrawPost";

export const QUEUE_KEY = "publish_queue";

/** A post on its way, as it lies on the device until it is published, or a draft. */
export interface PublishTask {
  /** The request's `once`. */
  readonly id: string;
  readonly request: PublishRequest;
  /** "cancelled": to become a draft; "unsaved": not even that worked. */
  readonly state: "queued" | "cancelled" | "failed" | "unsaved" | "published";
  /** The server may have the post, whatever the phone has heard. */
  readonly isSent?: boolean | undefined;
  readonly trace?: Trace | undefined;
  /** Why it failed, for the person. */
  readonly failure?: string;
}

/** Whether the person has posts on their way. The queue itself is loaded for them only. */
export function isPublishing(): boolean {
  const key = ownedKey(QUEUE_KEY, session.currentUser?.id);
  return GStorage.localCache.get<unknown[]>(key, []).length > 0;
}
