/** Get the instance with `services.find(AppLinks)`. */
export abstract class AppLinks {
  /** Resolves with false if `text` isn't one of the app's links. */
  abstract openAppLink(text: string): Promise<boolean>;

  /** For links from outside, such as that of a tapped push. */
  abstract openExternalAppLink(text: string): void;

  /** Closes the other pages, unless the person has begun something on one of them. */
  abstract navigateToMainTab(index: number): void;
}
