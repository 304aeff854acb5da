import { Destination } from "../kernel/Destination";

export interface HomeVisit {
  readonly selectedIndex?: number | undefined;
  readonly tabArguments?: unknown;
}

interface LoginVisit extends HomeVisit {
  /** The phone number that the form shows at first. */
  readonly phone?: string;
}

/**
 * If opened with `open`, this page returns to the one below it after a login. If `selectedIndex` is given, or
 * if the page below belongs to somebody else, the home page opens instead.
 */
export const loginPage = new Destination<LoginVisit>(() => "/login");
