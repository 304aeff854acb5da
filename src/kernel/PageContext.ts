import { createContext, use, useEffect, useEffectEvent, useState } from "react";
import type { LeaveGuard, PageEntry } from "./PageEntry";
import { pages } from "./PageStack";
import type { Scope } from "./Scope";

export const PageContext = createContext<PageEntry | undefined>(undefined);

/** The page that the calling view belongs to. */
export function usePage(): PageEntry {
  const entry = use(PageContext);
  if (!entry) throw new Error("usePage outside of a page");
  return entry;
}

export interface PageController {
  /** What the controller starts; ends with the page. */
  readonly scope?: Scope;
  /** What the page's opener gets, unless the page closes with something else. */
  readonly result?: unknown;
  /** Somebody has begun what no field shows, such as by choosing pictures. Texts are noticed anyway. */
  readonly isBegun?: boolean;
  /** Begins its work. The constructor starts nothing, since a view may be drawn more than once before it stays. */
  onOpen?(): void;
}

/** Makes a controller when the view appears and ends what it started when the page closes. */
export function usePageController<Controller extends PageController>(
  create: () => Controller,
): Controller {
  const page = usePage();
  const [controller] = useState(create);

  useEffect(() => {
    const release = page.stayWhile(() => controller.isBegun ?? false);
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
