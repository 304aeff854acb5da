/*
 * Finds out from the page's address whether the app was opened through a link to a shared post.
 */
import { preferenceStore } from "../../platform/preferenceStore";

export type SharedKind = "image" | "video";

export interface SharedPost {
  readonly kind: SharedKind;
  readonly id: string;
}

/** Stored while the app's terms are accepted. */
export const HAS_APP = "has_app";

/** Matches addresses such as "/video/7" and "/nimboMobile/#/post/video/7". */
export const SHARED_POST = /^\/(?:nimboMobile\/#\/post\/)?(image|video)\/([^/?#]+)/i;

/**
 * Has to stay below `SHARED_POST`, which the call reads while the module loads.
 */
export const sharedPost: SharedPost | undefined = findSharedPost();

function findSharedPost(): SharedPost | undefined {
  const { pathname = "", hash = "" } = globalThis.location ?? {};
  const [, kind = "", id = ""] = SHARED_POST.exec(pathname + hash) ?? [];
  if (!id || preferenceStore.getText(HAS_APP)) return undefined;
  try {
    // A malformed escape such as "%zz" makes the decoding throw, which counts as no shared post.
    return { kind: kind.toLowerCase() as SharedKind, id: decodeURIComponent(id) };
  } catch {
    return undefined;
  }
}
