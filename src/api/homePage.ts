import { Destination } from "../kernel/Destination";

export const HOME_TAB = 0;
export const CIRCLE_TAB = 1;

/** The tabs, with one of them on show. */
export interface HomeVisit {
  readonly selectedIndex?: number | undefined;
  /** For the page of that tab. */
  readonly tabArguments?: unknown;
}

export const homePage = new Destination<HomeVisit>(() => "/home");

interface LoginVisit extends HomeVisit {
  /** The number that was typed on the way here. */
  readonly phone?: string;
}

/** The login, which leads on to the tabs. */
export const loginPage = new Destination<LoginVisit>(() => "/login");
