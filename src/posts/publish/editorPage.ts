import { Destination } from "../../kernel/Destination";
import type { PickedMediaResult } from "./pickMedia";
import type { DraftVisit } from "../../ui/form/DraftKeeper";

export interface EditorVisit extends DraftVisit {
  readonly picked?: PickedMediaResult;
  /** What another page hands to the editor, such as a video with its prompt. */
  readonly originalContent?: Readonly<Record<string, unknown>>;
  /** If set, the works can't be replaced or removed in the editor. */
  readonly fromAssets?: boolean;
  /** Whether the post shares a generated work with its prompt, so that others can make a similar one. */
  readonly isSimilarPost?: boolean;
  readonly lockPublishScopeToCircle?: boolean;
  /** Limits the post to pictures ("post") or to a video, and to the circle. */
  readonly circleMediaMode?: "post" | "video";
}

export const editorPage = new Destination<EditorVisit>(({ draftId }) =>
  draftId ? `/create_post?draftId=${encodeURIComponent(draftId)}` : "/create_post",
);
