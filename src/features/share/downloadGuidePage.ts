import { segment } from "../../api/request";
import { Destination } from "../../kernel/Destination";
import type { SharedKind } from "../../posts/share/sharedPost";

export interface DownloadGuideVisit {
  /** What the person wants to see in the app; empty for the app alone. */
  readonly postId: string;
  readonly postType: SharedKind;
}

export const downloadGuidePage = new Destination<DownloadGuideVisit>(
  ({ postId }) => `/download-guide?postId=${segment(postId)}`,
);
