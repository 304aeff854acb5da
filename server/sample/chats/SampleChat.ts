export interface SampleChat {
  readonly between: readonly [string, string];
  /** How many of the last messages nobody has read yet. */
  readonly unread?: number;
  /**
   * The messages, written as a play. A paragraph begins with how many days ago it ended. Speakers go by the
   * first character of their names. A picture is the name of a cover in brackets.
   */
  readonly talk: string;
}
