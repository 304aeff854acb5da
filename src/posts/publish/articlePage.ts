import { Destination } from "../../kernel/Destination";
import type { DraftContent } from "../../saved/postDrafts";

/** What the page for a long article begins with; a new one without a draft. */
export interface ArticleVisit {
  readonly draftId?: string | undefined;
  /** How far it was written when the app was loaded anew. */
  readonly unsent?: DraftContent;
}

export const articlePage = new Destination<ArticleVisit>(({ draftId }) =>
  draftId ? `/create/article?draftId=${encodeURIComponent(draftId)}` : "/create/article",
);
