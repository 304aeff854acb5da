import { Destination } from "../../kernel/Destination";
import type { PickedMediaResult } from "./pickMedia";
import type { DraftVisit } from "../../ui/form/DraftKeeper";

/** What the editor of a post begins with. */
export interface EditorVisit extends DraftVisit {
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
}

export const editorPage = new Destination<EditorVisit>(({ draftId }) =>
  draftId ? `/create_post?draftId=${encodeURIComponent(draftId)}` : "/create_post",
);
