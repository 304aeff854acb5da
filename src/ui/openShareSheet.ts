import { confirm } from "./confirm";
import type { Question } from "./QuestionDialog";

/**
 * Hands something to the phone's share sheet, and tells whether the person has chosen a way there. The sheet
 * opens only shortly after a tap: where that is too long ago, the question brings a new one.
 */
export async function openShareSheet(shared: ShareData, ready: Question): Promise<boolean> {
  try {
    await navigator.share(shared);
    return true;
  } catch (error) {
    const { name } = error as Error;
    if (name === "AbortError") return false;
    if (name !== "NotAllowedError") throw error;
    return (await confirm(ready)) && openShareSheet(shared, ready);
  }
}
