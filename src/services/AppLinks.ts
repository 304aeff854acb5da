/**
 * The way to the app's pages for those who only have a link or the number of a tab.
 * The app answers from its start on: `services.find(AppLinks).openAppLink(link)`.
 */
export abstract class AppLinks {
  /**
   * Opens a link that stands on one of the app's own pages, over that page. Resolves once the person
   * is back; with false at once when the link leads nowhere inside the app.
   */
  abstract openAppLink(text: string): Promise<boolean>;

  /** Opens a link from outside, such as a tapped push, over a fresh start page. Any text may come in. */
  abstract openExternalAppLink(text: string): void;

  /** Shows one of the five tabs, with every page over it closed. */
  abstract navigateToMainTab(index: number): void;
}
