import { now } from "../../kernel/clock";
import { pages } from "../../kernel/PageStack";
import { readSetting } from "../../storage/settings";
import { AppLinkNormalizer } from "./AppLinkNormalizer";
import { isWeChatTransitLink, routeInLink } from "./routeInLink";

/** Phones hand over the same link by several ways at once. */
const REPEAT_MS = 1500;

/**
 * Links from outside the app. Each opens over a fresh start page, or above what somebody has begun, once
 * the person has agreed to the terms; meanwhile a newer one takes its place.
 */
export class ExternalLinks {
  private waiting: string | undefined;
  private last = { key: "", time: -Infinity };

  open(text: string): void {
    const link = AppLinkNormalizer.normalizeToAppLink(text) ?? text.trim();
    const route = routeInLink(link);
    if (!link || this.isRepeated(route ?? link) || isWeChatTransitLink(link)) return;
    // Such a link only opens the app, which is open already.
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
    this.last = { key, time };
    return repeated;
  }
}
