/** Tells the service worker whether a page could show a picture from another server. */
export interface SeenPicture {
  readonly address: string;
  readonly isPicture: boolean;
}
