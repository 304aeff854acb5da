import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { OneShotForm, type Pictured } from "./OneShotForm";

/** The form of a page, which a reload gives its entries back as `kept`. */
export function useOneShotForm<Entries extends Pictured>(
  place: string | undefined,
  begin: () => Entries,
): OneShotForm<Entries> {
  const page = usePage();
  return usePageController(
    () => new OneShotForm(begin(), { place, keep: (kept) => pages.keep(page, { kept }) }),
  );
}
