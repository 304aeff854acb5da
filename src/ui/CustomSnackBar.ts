import { makeAutoObservable, observableRef, observableShallow } from "mobx";
import { now } from "../kernel/clock";
import { pause } from "../kernel/pause";
import type { PageEntry } from "../kernel/PageEntry";
import { pages } from "../kernel/PageStack";
import type { IconName } from "./Icon";

export interface Toast {
  readonly id: number;
  readonly text: string;
  readonly icon?: IconName;
  /** Where on the screen: 0 is the top edge, 1 the bottom edge. */
  readonly verticalFactor: number;
}

export interface Notice {
  readonly title: string;
  readonly text: string;
  /** What a tap on it does. */
  readonly open?: () => void;
}

export interface ActionBar {
  readonly text: string;
  readonly label: string;
  readonly action: () => void;
}

interface Offer extends ActionBar {
  readonly page: PageEntry | undefined;
}

/** For pages with a form: a toast in the centre would cover the field that it speaks of. */
export const AT_TOP = { verticalFactor: 0 };

const TOAST_MS = 2000;
const NOTICE_MS = 3000;
/** Leaves time to decide whether to follow it. */
const OFFER_MS = 6000;
const REPEAT_WINDOW_MS = 500;

/** Short messages over whatever page is open. */
class SnackBar {
  toasts: Toast[] = [];
  notice: Notice | undefined = undefined;
  /** The last one shows. Below it are removals that can still be undone, too. */
  private offers: readonly Offer[] = [];

  #nextId = 0;
  #lastText = "";
  #lastTime = -Infinity;

  constructor() {
    makeAutoObservable<this, "offers">(this, {
      toasts: observableShallow,
      notice: observableRef,
      offers: observableRef,
    });
  }

  showCenterToast(text: string, look: { icon?: IconName; verticalFactor?: number } = {}): void {
    if (this.#isRepeated(text) || isLoginArriving()) return;
    const verticalFactor = Math.min(Math.max(look.verticalFactor ?? 0.5, 0), 1);
    const toast = { id: this.#nextId++, text, icon: look.icon, verticalFactor };
    // Two texts over each other would be illegible.
    const elsewhere = this.toasts.filter((other) => other.verticalFactor !== verticalFactor);
    this.toasts = [...elsewhere, toast];
    setTimeout(() => this.removeToast(toast), TOAST_MS);
  }

  /** For new work, whose outcome will be told: what was said of the last one is no longer true. */
  dismissToasts(): void {
    this.toasts = [];
    this.#lastText = "";
  }

  /** A titled card at the upper edge, for news that no tap asked for. It may lead somewhere. */
  showNotice(title: string, text: string, open?: () => void): void {
    if (this.#isRepeated(text)) return;
    const notice = { title, text, open };
    this.notice = notice;
    setTimeout(() => this.removeNotice(notice), open ? OFFER_MS : NOTICE_MS);
  }

  /** An offer of the page on show, for a moment or `until` something else, unless it is taken or swiped away. */
  showWithAction(
    text: string,
    label: string,
    action: () => void,
    until: Promise<unknown> = pause(OFFER_MS),
  ): void {
    if (!this.#isRepeated(text)) this.offers = [{ text, label, action, page: pages.topPage }];
    const offer = this.offers.at(-1);
    void until.finally(() => this.withdraw(offer));
  }

  /** Once something is gone, leaves time to want it back. Tells whether the person does. */
  offerUndo(text: string): Promise<boolean> {
    return new Promise((resolve) => {
      const action = () => resolve(true);
      const offer = { text, label: "撤销", action, page: pages.topPage };
      this.offers = [...this.offers, offer];
      setTimeout(() => {
        this.withdraw(offer);
        resolve(false);
      }, OFFER_MS);
    });
  }

  /** It speaks of its page, and shows on no other. */
  get actionBar(): ActionBar | undefined {
    const offer = this.offers.at(-1);
    return offer?.page === pages.topPage ? offer : undefined;
  }

  dismissActionBar(): void {
    this.offers = [];
  }

  removeNotice(notice: Notice): void {
    if (this.notice === notice) this.notice = undefined;
  }

  withdraw(offer: ActionBar | undefined): void {
    this.offers = this.offers.filter((other) => other !== offer);
  }

  private removeToast(toast: Toast): void {
    this.toasts = this.toasts.filter((other) => other !== toast);
  }

  /** The same text again so soon comes from a double tap or from two failures with one cause. */
  #isRepeated(text: string): boolean {
    const time = now();
    if (text === this.#lastText && time - this.#lastTime < REPEAT_WINDOW_MS) return true;
    this.#lastText = text;
    this.#lastTime = time;
    return false;
  }
}

/** What fails for want of a login needs no word of its own beside the one that leads there. */
function isLoginArriving(): boolean {
  return pages.top?.location === "/login" && !pages.top.settled;
}

export const CustomSnackBar = new SnackBar();
