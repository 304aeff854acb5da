import { Destination } from "../kernel/Destination";

/** The home page, with one of its tabs open. */
export interface HomeVisit {
  readonly selectedIndex?: number | undefined;
  /** Arguments for the page of that tab. */
  readonly tabArguments?: unknown;
}

interface LoginVisit extends HomeVisit {
  /** The phone number that was typed on the page before. */
  readonly phone?: string;
}

/** The login page. After a login it leads to the home page. */
export const loginPage = new Destination<LoginVisit>(() => "/login");
