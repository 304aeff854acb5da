import type { Decision } from "../kernel/Decision";
import { tapGuard } from "../kernel/TapGuard";
import { confirm } from "./confirm";
import type { Question } from "./QuestionDialog";

export async function decide(
  question: Question,
  key: string = crypto.randomUUID(),
): Promise<Decision | undefined> {
  return (await confirm(question)) ? (key as Decision) : undefined;
}

/** For a button whose label says what it does, such as 立即发布. Gives undefined for a hasty second tap. */
export function decideByTap(key: string = crypto.randomUUID()): Decision | undefined {
  return tapGuard.isHasty ? undefined : (key as Decision);
}
