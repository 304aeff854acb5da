import { bestEffort } from "./bestEffort";

export interface PageMark {
  readonly key: string;
  readonly location?: string;
  readonly args?: unknown;
}

/**
 * The part of the browser's history that the page stack needs. Each entry lists a page and all pages below
 * it.
 */
export interface StackHistory {
  readonly marks: readonly PageMark[] | undefined;
  readonly location: string;
  push(marks: readonly PageMark[]): void;
  replace(marks: readonly PageMark[]): void;
  travel(steps: number): Promise<void>;
  /**
   * `hasMoved` is true if the browser has already slid the page away, as Safari does after a swipe from the
   * edge.
   */
  onTravelled(listener: (hasMoved: boolean) => void): void;
}

/** How long to wait for the browser's event after going back. It sends none if there was nowhere to go. */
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

/** `history.go` would also count steps inside an iframe. */
function goBy(steps: number): void {
  const { navigation } = window as Partial<Window>;
  const target = navigation?.entries()[(navigation.currentEntry?.index ?? 0) + steps];
  if (!navigation) return history.go(steps);
  // If there aren't that many entries, stays rather than leaving the app.
  if (!target) return;
  const { committed, finished } = navigation.traverseTo(target.key);
  for (const result of [committed, finished]) bestEffort(result);
}

/** Pages without an address of their own show that of the page below. */
function addressOf(marks: readonly PageMark[]): string {
  return marks.findLast((mark) => mark.location)?.location ?? "/";
}
