import { pages } from "../kernel/PageStack";
import { type Question, QuestionDialog } from "./QuestionDialog";

/** Asks, and resolves with true only if the person confirms, however else the dialog closes. */
export async function confirm(question: Question): Promise<boolean> {
  return (await pages.openOverlay(<QuestionDialog {...question} answer />)) === true;
}

/** Tells something that needs to be read, and resolves once the dialog has closed. */
export async function inform(title: string, text: string): Promise<void> {
  await confirm({ title, text, cancelLabel: "", confirmLabel: "我知道了" });
}
