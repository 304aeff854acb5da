import { pages } from "../kernel/PageStack";
import { type Question, QuestionDialog } from "./QuestionDialog";

/** Asks a question. Gives true only if the user confirms, and false however else the dialog closes. */
export async function confirm(question: Question): Promise<boolean> {
  return (await pages.openOverlay(<QuestionDialog {...question} answer />)) === true;
}

/** Shows a text that the user should read. Resolves once the dialog has closed. */
export async function inform(title: string, text: string): Promise<void> {
  await confirm({ title, text, cancelLabel: "", confirmLabel: "我知道了" });
}
