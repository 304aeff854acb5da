/*
 * Yes-or-no questions and plain messages, both shown by `QuestionDialog`.
 */
import { pages } from "../kernel/PageStack";
import { type Question, QuestionDialog } from "./QuestionDialog";

export async function confirm(question: Question): Promise<boolean> {
  // A bare `answer` means true; any other result counts as a no.
  return (await pages.openOverlay(<QuestionDialog {...question} answer />)) === true;
}

export async function inform(title: string, text: string): Promise<void> {
  await confirm({ title, text, cancelLabel: "", confirmLabel: "我知道了" });
}
