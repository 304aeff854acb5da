import { Destination } from "../kernel/Destination";

/** The tabs, with one of them on show. */
export interface HomeVisit {
  readonly selectedIndex?: number | undefined;
  /** For the page of that tab. */
  readonly tabArguments?: unknown;
}

interface LoginVisit extends HomeVisit {
  /** The number that was typed on the way here. */
  readonly phone?: string;
}

/** Where the session sends guests. It leads on to the tabs. */
export const loginPage = new Destination<LoginVisit>(() => "/login");
