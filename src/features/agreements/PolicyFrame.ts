import { bestEffort } from "../../kernel/bestEffort";
import { environment } from "../../api/environment";

export class PolicyFrame {
  readonly address = `${environment.h5MobileBaseUrl}/#/privarycontent`;
  #frame: HTMLIFrameElement | null = null;

  attach = (frame: HTMLIFrameElement | null): void => {
    this.#frame = frame;
  };

  /** The browser hides the document of its offline page from the app. */
  get isLost(): boolean {
    return !navigator.onLine && !this.#frame?.contentDocument;
  }

  /** Call this for each page that loads. */
  watchLinks(): void {
    this.navigation?.addEventListener("navigate", (event) => {
      if (event.cancelable && !mayShow(event.destination.url)) event.preventDefault();
    });
  }

  goBack(): boolean {
    const { navigation } = this;
    if (!navigation?.canGoBack) return false;
    const { committed, finished } = navigation.back();
    for (const result of [committed, finished]) bestEffort(result);
    return true;
  }

  /** Undefined in older browsers, and for a page of another origin, which the browser hides from the app. */
  private get navigation(): Navigation | undefined {
    try {
      return this.#frame?.contentWindow?.navigation;
    } catch {
      return undefined;
    }
  }
}

function mayShow(address: string): boolean {
  const { protocol, origin } = new URL(address);
  return protocol === "about:" || environment.ownOrigins.includes(origin);
}
