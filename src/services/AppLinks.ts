/** Get the instance with `services.find(AppLinks)`. */
export abstract class AppLinks {
  /** Opens a link from inside the app. Resolves with false if it isn't one of the app's links. */
  abstract openAppLink(text: string): Promise<boolean>;

  /** Opens a link from outside, such as that of a tapped push. */
  abstract openExternalAppLink(text: string): void;

  /** Closes the other pages, unless the person has begun something on one of them. */
  abstract navigateToMainTab(index: number): void;
}
