import { bestEffort } from "./bestEffort";

/** A page as the browser's history remembers it. */
export interface PageMark {
  readonly key: string;
  readonly location?: string;
  /** What the page is given when a reload brings it back. Only the app itself can write it. */
  readonly args?: unknown;
}

/** The part of the browser's history that the page stack needs. Each entry holds the whole stack of its moment. */
export interface StackHistory {
  readonly marks: readonly PageMark[] | undefined;
  readonly location: string;
  push(marks: readonly PageMark[]): void;
  replace(marks: readonly PageMark[]): void;
  /** Moves by `steps` and resolves when the browser has arrived. */
  travel(steps: number): Promise<void>;
  /**
   * Called when the person goes back or forward, never for `travel`. `hasMoved` says that the browser has slid
   * the old page away itself, as Safari does under a finger from the screen's edge.
   */
  onTravelled(listener: (hasMoved: boolean) => void): void;
}

/** A browser that has nowhere to go sends no event. After this long we stop waiting for one. */
const TRAVEL_TIMEOUT_MS = 1000;

export class BrowserHistory implements StackHistory {
  private arrived: (() => void) | undefined;

  get marks(): readonly PageMark[] | undefined {
    return history.state?.marks;
  }

  get location(): string {
    return window.location.pathname + window.location.search;
  }

  push(marks: readonly PageMark[]): void {
    history.pushState({ marks }, "", addressOf(marks));
  }

  replace(marks: readonly PageMark[]): void {
    history.replaceState({ marks }, "", addressOf(marks));
  }

  travel(steps: number): Promise<void> {
    return new Promise((resolve) => {
      const timer = setTimeout(() => this.arrived?.(), TRAVEL_TIMEOUT_MS);
      this.arrived = () => {
        clearTimeout(timer);
        this.arrived = undefined;
        resolve();
      };
      goBy(steps);
    });
  }

  onTravelled(listener: (hasMoved: boolean) => void): void {
    window.addEventListener("popstate", ({ hasUAVisualTransition }) =>
      this.arrived ? this.arrived() : listener(hasUAVisualTransition),
    );
  }
}

/**
 * Moves by our own pages. A frame's steps stand in the browser's history too, and `history.go` counts them,
 * but `navigation` doesn't.
 */
function goBy(steps: number): void {
  const { navigation } = window as Partial<Window>;
  const target = navigation?.entries()[(navigation.currentEntry?.index ?? 0) + steps];
  if (!navigation) return history.go(steps);
  // After a reload in the middle of our steps there may be fewer entries than we want to go back: then we
  // stay, rather than leave the app.
  if (!target) return;
  const { committed, finished } = navigation.traverseTo(target.key);
  for (const result of [committed, finished]) bestEffort(result);
}

/** Pages without an address of their own show that of the page below. */
function addressOf(marks: readonly PageMark[]): string {
  return marks.findLast((mark) => mark.location)?.location ?? "/";
}
