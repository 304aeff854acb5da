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

interface Wish {
  readonly job: Job;
  /** Paths of the phone's copies. */
  readonly pictures: readonly string[];
  /** As the person wrote it. */
  readonly prompt: string;
  readonly recipe: Recipe;
  readonly generationType: ResultVisit["generationType"];
}

/**
 * Opens the page that asks for the run and waits for it. Answers false to a guest, who is led to the login, and to
 * the second tap of a double one.
 */
export function openOneShot<Entries extends Pictured>(
  form: OneShotForm<Entries>,
  { job, pictures, ...rest }: Wish,
): boolean {
  if (!session.requireLogin()) return false;
  const once = decideByTap();
  if (!once) return false;
  form.memory.noteSent(form.choices, { once });
  void resultPage.open({ kind: job.kind, oneShot: { ...job, once, pictures }, ...rest });
  return true;
}
