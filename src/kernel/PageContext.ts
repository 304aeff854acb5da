import { createContext, use, useEffect, useEffectEvent, useState } from "react";
import type { LeaveGuard, PageController, PageEntry } from "./PageEntry";
import { pages } from "./PageStack";

export const PageContext = createContext<PageEntry | undefined>(undefined);

export function usePage(): PageEntry {
  const entry = use(PageContext);
  if (!entry) throw new Error("usePage outside of a page");
  return entry;
}

/** The controller's scope ends when the view unmounts or the page closes. */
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

/** `pages.back` and `pages.leave` ask `guard` first. `pages.close` and `pages.remove` don't. */
export function useLeaveGuard(guard: LeaveGuard): void {
  const page = usePage();
  const ask = useEffectEvent(guard);
  useEffect(() => page.guardWith(() => ask()), [page]);
}

/** While there is a `step`, a back button calls it instead of closing the page. */
export function useBackStep(step: (() => void) | undefined): void {
  const page = usePage();
  const take = useEffectEvent(() => step?.());
  const hasStep = step !== undefined;
  useEffect(() => (hasStep ? pages.stepBackWith(page, () => take()) : undefined), [page, hasStep]);
}

/**
 * Calls `look` whenever the user returns to the page: the page above it has closed, or the app is in front
 * again.
 */
export function useReturn(look: () => void): void {
  const page = usePage();
  const lookAgain = useEffectEvent(look);
  useEffect(() => pages.onReturn(page, () => lookAgain()), [page]);
}

export function useEachVisit(look: () => void): void {
  const lookNow = useEffectEvent(look);
  useEffect(() => lookNow(), []);
  useReturn(look);
}

/**
 * Calls `covered` when another page opens above this one or this one closes, and `uncovered` when this one is
 * on top again. Overlays don't count.
 */
export function usePageEvents(events: { covered?: () => void; uncovered?: () => void }): void {
  const page = usePage();
  const covered = useEffectEvent(() => events.covered?.());
  const uncovered = useEffectEvent(() => events.uncovered?.());
  useEffect(
    () => pages.observe(page, { covered: () => covered(), uncovered: () => uncovered() }),
    [page],
  );
}
