import type { EpisodeModel } from "../api/scripts/EpisodeModel";
import { pages } from "../kernel/PageStack";
import { QuestionDialog } from "../ui/QuestionDialog";
import { type Belongings, describeLosses } from "./losses";

/** Resolves with undefined if the dialog closes without an answer, as by a back button. */
export const askToReplace = (
  losses: Belongings,
  episode: EpisodeModel | undefined,
): Promise<boolean | undefined> =>
  pages.openOverlay(
    <QuestionDialog
      title="现有内容会有损失"
      text={`继续的话，${episode ? `第 ${episode.episodeNumber} 集` : ""}会失去 ${describeLosses(losses)}。`}
      cancelLabel="保留现有"
      confirmLabel="继续"
      dismissible={false}
      answer
      refusal={false}
    />,
  );
