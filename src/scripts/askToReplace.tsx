import { pages } from "../kernel/PageStack";
import { QuestionDialog } from "../ui/QuestionDialog";
import { type Belongings, describeLosses } from "./losses";

/** Gives nothing if the page closes before the person has answered. */
export const askToReplace = (losses: Belongings): Promise<boolean | undefined> =>
  pages.openOverlay(
    <QuestionDialog
      title="要替换现有内容吗？"
      text={`替换后会失去 ${describeLosses(losses)}。`}
      cancelLabel="保留现有"
      confirmLabel="替换"
      dismissible={false}
      answer
      refusal={false}
    />,
  );
