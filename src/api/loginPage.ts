import { Destination } from "../kernel/Destination";

export interface HomeVisit {
  readonly selectedIndex?: number | undefined;
  readonly tabArguments?: unknown;
}

interface LoginVisit extends HomeVisit {
  /** The number that the form begins with. */
  readonly phone?: string;
}

/**
 * The login page. After a login it returns to the page that opened it. If `selectedIndex` is given, or if
 * that page belongs to somebody else, it opens the home page.
 */
export const loginPage = new Destination<LoginVisit>(() => "/login");
