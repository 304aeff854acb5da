export interface SampleChat {
  readonly between: readonly [string, string];
  readonly unread?: number;
  /**
   * The messages, each as a line such as `林：在吗` or, for a picture, `林：[name of a cover]`. Each paragraph
   * begins with a number: how many days ago its last message was sent.
   */
  readonly talk: string;
}
