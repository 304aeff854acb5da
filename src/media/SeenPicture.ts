/** What a page tells the service worker about each picture, since the worker can't look into all of them. */
export interface SeenPicture {
  readonly address: string;
  /** Otherwise something else came in its place. */
  readonly isPicture: boolean;
}
