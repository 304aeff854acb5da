/** Tells the service worker whether another server's reply was a picture, which only the page can see. */
export interface SeenPicture {
  readonly address: string;
  /** False if the browser couldn't show the reply as a picture. */
  readonly isPicture: boolean;
}
