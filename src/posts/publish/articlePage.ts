/*
 * Leads to the article form and adds the escaped id of a draft, if there is one.
 */
import { Destination } from "../../kernel/Destination";
import type { DraftVisit } from "../../ui/form/DraftKeeper";

export const articlePage = new Destination<DraftVisit>(({ draftId }) =>
  draftId ? `/create/article?draftId=${encodeURIComponent(draftId)}` : "/create/article",
);
