import { Destination } from "../../../kernel/Destination";

/** What the signed-in person's own page is to show first. */
export interface MyVisit {
  /** One of their works, in the list where it now stands; without an id that list alone. */
  readonly publishLocate?: {
    readonly postId: string;
    /** As the server numbers reviews: 2 is for works that failed. */
    readonly reviewState: number;
  };
}

/** The page by itself, over others. */
export const myPage = new Destination<MyVisit>(() => "/my/profile");
