export interface SampleChat {
  readonly between: readonly [string, string];
  /** How many of the last messages nobody has read yet. */
  readonly unread?: number;
  /**
   * What they wrote, as a play: paragraphs begin with how many days ago they ended, and speakers go
   * by the first character of their names. A picture is the name of a cover in brackets.
   */
  readonly talk: string;
}
