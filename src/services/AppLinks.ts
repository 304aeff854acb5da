/** Opens the app's pages by a link or by the number of a tab. Get it with `services.find(AppLinks)`. */
export abstract class AppLinks {
  /**
   * Opens a link that somebody tapped inside the app. Resolves with false if it isn't one of the app's links.
   */
  abstract openAppLink(text: string): Promise<boolean>;

  /** Opens a link from outside, such as a tapped push. The text may be anything, since other apps can send it. */
  abstract openExternalAppLink(text: string): void;

  /**
   * Shows one of the tabs at the bottom. Closes all pages above it, unless the person has begun something
   * there.
   */
  abstract navigateToMainTab(index: number): void;
}
