import { Destination } from "../../../kernel/Destination";

export interface MyVisit {
  /** A refused or published work to highlight in its list. With an empty id, only the list is shown. */
  readonly publishLocate?: {
    readonly postId: string;
    /** 2 means refused. */
    readonly reviewState: number;
  };
}

/** Opens the page by itself instead of as a main tab. */
export const myPage = new Destination<MyVisit>(() => "/my/profile");
