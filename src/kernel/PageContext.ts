import { createContext, use, useEffect, useEffectEvent, useState } from "react";
import type { LeaveGuard, PageController, PageEntry } from "./PageEntry";
import { pages } from "./PageStack";

export const PageContext = createContext<PageEntry | undefined>(undefined);

/** The page that the calling view belongs to. */
export function usePage(): PageEntry {
  const entry = use(PageContext);
  if (!entry) throw new Error("usePage outside of a page");
  return entry;
}

/** Makes a controller when the view appears and ends what it started when the page closes. */
export function usePageController<Controller extends PageController>(
  create: () => Controller,
): Controller {
  const page = usePage();
  const [controller] = useState(create);

  useEffect(() => {
    const release = page.follow(controller);
    const end = page.scope.add(() => {
      release();
      controller.scope?.end();
      page.result = controller.result ?? page.result;
    });
    controller.onOpen?.();
    return end;
  }, [controller, page]);

  return controller;
}

/** Asks before the person leaves the page by a back button. */
export function useLeaveGuard(guard: LeaveGuard): void {
  const page = usePage();
  const ask = useEffectEvent(guard);
  useEffect(() => page.guardWith(() => ask()), [page]);
}

/** What a back button does first, for a page with several steps. Without a step it leaves the page. */
export function useBackStep(step: (() => void) | undefined): void {
  const page = usePage();
  const take = useEffectEvent(() => step?.());
  const hasStep = step !== undefined;
  useEffect(() => (hasStep ? pages.stepBackWith(page, () => take()) : undefined), [page, hasStep]);
}

/**
 * Has a page that shows how things stand look again whenever its person comes back to it: the page above has
 * closed, or the app is in front again.
 */
export function useReturn(look: () => void): void {
  const page = usePage();
  const lookAgain = useEffectEvent(look);
  useEffect(() => pages.onReturn(page, () => lookAgain()), [page]);
}

/** The same for one that opens with what was known before, and has to look at once, too. */
export function useEachVisit(look: () => void): void {
  const lookNow = useEffectEvent(look);
  useEffect(() => lookNow(), []);
  useReturn(look);
}

/** Tells a view when another page covers its own, and when its own is on show again. */
export function usePageEvents(events: { covered?: () => void; uncovered?: () => void }): void {
  const page = usePage();
  const covered = useEffectEvent(() => events.covered?.());
  const uncovered = useEffectEvent(() => events.uncovered?.());
  useEffect(
    () => pages.observe(page, { covered: () => covered(), uncovered: () => uncovered() }),
    [page],
  );
}
