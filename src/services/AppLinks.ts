/**
 * Opens the app's pages by a link or by the number of a tab. It is found by `services.find(AppLinks)`, since
 * code in this folder can't import the route table.
 */
export abstract class AppLinks {
  /**
   * Opens a link that somebody tapped inside the app, on top of the current page. Resolves with true when the
   * person comes back, or at once with false if the link leads to no page of the app.
   */
  abstract openAppLink(text: string): Promise<boolean>;

  /** Opens a link from outside, such as a tapped push. The text may be anything, since other apps can send it. */
  abstract openExternalAppLink(text: string): void;

  /** Shows one of the five tabs, and closes all pages above it. */
  abstract navigateToMainTab(index: number): void;
}
