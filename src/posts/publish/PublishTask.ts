import { session } from "../../api/Session";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";
import type { PublishRequest } from "./PublishRequest";
import type { Trace } from "./withdrawPost";

export const QUEUE_KEY = "publish_queue";

export interface PublishTask {
  /** The request's first key. A retry may need another `request.once`, but this id stays. */
  readonly id: string;
  readonly request: PublishRequest;
  /** "cancelled" means that the post is to become a draft, "unsaved" that saving the draft has failed. */
  readonly state: "queued" | "cancelled" | "failed" | "unsaved" | "published";
  /** Whether the server may have the post. */
  readonly isSent?: boolean | undefined;
  readonly trace?: Trace | undefined;
  readonly failure?: string;
  /** Known once the post is published. */
  readonly postId?: string;
}

/** Whether the signed-in person has posts in the queue. Asking this doesn't load the queue's own code. */
export function isPublishing(): boolean {
  const key = ownedKey(QUEUE_KEY, session.currentUser?.id);
  return GStorage.localCache.get<unknown[]>(key, []).length > 0;
}
