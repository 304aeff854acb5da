import { Destination } from "../../kernel/Destination";
import type { DraftVisit } from "../../ui/form/DraftKeeper";

/** The page for a long article; a new one without a draft. */
export const articlePage = new Destination<DraftVisit>(({ draftId }) =>
  draftId ? `/create/article?draftId=${encodeURIComponent(draftId)}` : "/create/article",
);
