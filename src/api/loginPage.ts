import { Destination } from "../kernel/Destination";

export interface HomeVisit {
  readonly selectedIndex?: number | undefined;
  readonly tabArguments?: unknown;
}

interface LoginVisit extends HomeVisit {
  readonly phone?: string;
}

/** If `selectedIndex` is given, the home page opens after a login. */
export const loginPage = new Destination<LoginVisit>(() => "/login");
