import { confirm } from "./confirm";
import type { Question } from "./QuestionDialog";

/**
 * Opens the phone's share sheet, and tells whether the user has shared. If the last tap is too long ago for
 * the browser, asks the question `ready` to get a new tap.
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
