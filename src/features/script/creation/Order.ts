/** What a message orders. It is kept with the message, so that another try means the same. */
export type Order =
  /** Nothing: the app itself has the answer. */
  | { readonly answer: string }
  /** To take the last change back. */
  | { readonly takesBack: true }
  /** A new outline. */
  | { readonly mode: "overview" }
  | ScenesOrder
  /** A change, which only the server understands. Talk changes nothing, and is answered there as well. */
  | { readonly mode: "edit"; readonly isTalk?: boolean };

export interface ScenesOrder {
  readonly mode: "detail";
  readonly episodeIds: readonly string[];
  /** Otherwise those that have scenes by then keep them. */
  readonly isAnew?: boolean;
  /** The number that was asked for, where no episode has it. */
  readonly sought?: number;
  /** What is to change in the scenes once they are there. */
  readonly wish?: string;
}
