/*
 * Builds the page's one form and ties its memory to the page stack, so that a reload finds what
 * the person last entered.
 */
import { bestEffort } from "../../../kernel/bestEffort";
import { usePage, usePageController, useReturn } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import type { Remembered } from "../../../generation/FormMemory";
import { OneShotForm, type Pictured } from "./OneShotForm";

export function useOneShotForm<Entries extends Pictured>(
  place: string | undefined,
  given: Remembered<Entries>,
  begin: () => Entries,
): OneShotForm<Entries> {
  const page = usePage();
  // The newer values win over `given`, and whatever they leave out stays as it was.
  const keep = (remembered: Remembered<Entries>) => pages.keep(page, { ...given, ...remembered });
  const form = usePageController(() => new OneShotForm(begin(), { ...given, place, keep }));
  usePageController(() => form.memory);
  useReturn(() => bestEffort(form.look()));
  return form;
}
