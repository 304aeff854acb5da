import { bestEffort } from "../../kernel/bestEffort";
import { environment } from "../../api/environment";

/** The frame around the policy: keeps it on the house's own pages, and knows the steps taken there. */
export class PolicyFrame {
  readonly address = `${environment.h5MobileBaseUrl}/#/privarycontent`;
  #frame: HTMLIFrameElement | null = null;

  attach = (frame: HTMLIFrameElement | null): void => {
    this.#frame = frame;
  };

  /** Without a network the browser has a page of its own, which it keeps to itself. */
  get isLost(): boolean {
    return !navigator.onLine && !this.#frame?.contentDocument;
  }

  /** Each page that loads has a navigation of its own. */
  watchLinks(): void {
    this.navigation?.addEventListener("navigate", (event) => {
      if (event.cancelable && !mayShow(event.destination.url)) event.preventDefault();
    });
  }

  /** Answers whether there was a step to go back. A second call meanwhile means the same one. */
  goBack(): boolean {
    const { navigation } = this;
    if (!navigation?.canGoBack) return false;
    const { committed, finished } = navigation.back();
    for (const result of [committed, finished]) bestEffort(result);
    return true;
  }

  /** Hidden from the app while another host has the page, and missing in older browsers. */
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
