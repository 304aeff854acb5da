import type { OneShot } from "../../../generation/oneShot";
import type { Recipe } from "../../../generation/recipe";
import { type ResultVisit, resultPage } from "../../../generation/resultPage";
import { session } from "../../../api/Session";
import { decideByTap } from "../../../ui/decide";
import type { OneShotForm, Pictured } from "./OneShotForm";

type Job = OneShot extends infer Shot
  ? Shot extends OneShot
    ? Omit<Shot, "once" | "pictures">
    : never
  : never;

interface RunRequest {
  readonly job: Job;
  /** The paths of the pictures' copies on the phone. */
  readonly pictures: readonly string[];
  /** The prompt without any of the `PROMPT_BEGINNINGS`. */
  readonly prompt: string;
  readonly recipe: Recipe;
  readonly generationType: ResultVisit["generationType"];
}

/**
 * Opens the result page, which starts the generation. Returns false if the person has to log in first, or has
 * tapped too soon.
 */
export function openOneShot<Entries extends Pictured>(
  form: OneShotForm<Entries>,
  { job, pictures, ...rest }: RunRequest,
): boolean {
  if (!session.requireLogin()) return false;
  const once = decideByTap();
  if (!once) return false;
  form.memory.noteSent(form.choices, { once });
  void resultPage.open({ kind: job.kind, oneShot: { ...job, once, pictures }, ...rest });
  return true;
}
