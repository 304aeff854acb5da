/*
 * Holds the newest link from outside until the privacy terms are accepted, then opens it on
 * "/deep-link-bridge", over a fresh "/home" unless the user has begun something.
 */
import { now } from "../../kernel/clock";
import { pages } from "../../kernel/PageStack";
import { readSetting } from "../../storage/settings";
import { AppLinkNormalizer } from "./AppLinkNormalizer";
import { isWeChatTransitLink, routeInLink } from "./routeInLink";

const REPEAT_MS = 1500;

export class ExternalLinks {
  private waiting: string | undefined;
  private last = { key: "", time: -Infinity };

  open(text: string): void {
    const link = AppLinkNormalizer.normalizeToAppLink(text) ?? text.trim();
    const route = routeInLink(link);
    // The route serves as the key, so two spellings of one page count as a repeat.
    if (!link || this.isRepeated(route ?? link) || isWeChatTransitLink(link)) return;
    // The link only opens the app, which is open already.
    if (route === "/home") return;
    this.waiting = link;
    this.openWaiting();
  }

  openWaiting(): void {
    if (!this.waiting || !readSetting("privacyAccepted")) return;
    if (!pages.isBegun()) pages.reset("/home");
    void pages.open(`/deep-link-bridge?rawLink=${encodeURIComponent(this.waiting)}`);
    this.waiting = undefined;
  }

  private isRepeated(key: string): boolean {
    const time = now();
    const repeated = key === this.last.key && time - this.last.time < REPEAT_MS;
    // Repeats renew the time too: of equal links at 0, 1000 and 2000 ms, the third is still
    // dropped.
    this.last = { key, time };
    return repeated;
  }
}
