import { preferenceStore } from "../../platform/preferenceStore";

export type SharedKind = "image" | "video";

export interface SharedPost {
  readonly kind: SharedKind;
  readonly id: string;
}

/** Kept for as long as somebody has agreed to the app's terms: they want to see shared posts in the app. */
export const HAS_APP = "has_app";

/** A shared post's page, and the link that is passed on, which names it behind the "#". */
export const SHARED_POST = /^\/(?:nimboMobile\/#\/post\/)?(image|video)\/([^/?#]+)/i;

/** What the address asks for when somebody without the app follows a shared link. */
export const sharedPost: SharedPost | undefined = findSharedPost();

function findSharedPost(): SharedPost | undefined {
  const { pathname = "", hash = "" } = globalThis.location ?? {};
  const [, kind = "", id = ""] = SHARED_POST.exec(pathname + hash) ?? [];
  if (!id || preferenceStore.getText(HAS_APP)) return undefined;
  try {
    return { kind: kind.toLowerCase() as SharedKind, id: decodeURIComponent(id) };
  } catch {
    return undefined;
  }
}
