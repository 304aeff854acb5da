import { Destination } from "../../kernel/Destination";
import type { PickedMediaResult } from "./pickMedia";
import type { UnsentPost } from "./draftOf";

/** What the editor of a post begins with. */
export interface EditorVisit {
  readonly picked?: PickedMediaResult;
  /** From elsewhere in the app or a campaign: works, what they were made with, and what the post belongs to. */
  readonly originalContent?: Readonly<Record<string, unknown>>;
  /** The works were generated, and the editor must not exchange them. */
  readonly fromAssets?: boolean;
  /** Shares a generated work, so that others can make the same. */
  readonly isSimilarPost?: boolean;
  readonly lockPublishScopeToCircle?: boolean;
  /** Leaves no choice between pictures and a video. */
  readonly circleMediaMode?: "post" | "video";
  readonly draftId?: string;
  /** How far the post was written when the app was loaded anew. */
  readonly unsent?: UnsentPost;
  /** The key of its request: a post that was handed over just before that isn't published again. */
  readonly once?: string;
}

export const editorPage = new Destination<EditorVisit>(({ draftId }) =>
  draftId ? `/create_post?draftId=${encodeURIComponent(draftId)}` : "/create_post",
);
