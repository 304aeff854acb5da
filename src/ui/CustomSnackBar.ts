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
  /** 0 is at the top of the screen, 1 at the bottom. */
  readonly verticalFactor: number;
}

export interface Notice {
  readonly title: string;
  readonly text: string;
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

/** In the centre, a toast might cover the field that it is about. */
export const AT_TOP = { verticalFactor: 0 };

const TOAST_MS = 2000;
const NOTICE_MS = 3000;
/** Longer than other messages, since the user has to decide whether to tap. */
const OFFER_MS = 6000;
const REPEAT_WINDOW_MS = 500;

class SnackBar {
  toasts: Toast[] = [];
  notice: Notice | undefined = undefined;
  /** Messages with a button, such as "撤销". At most the last one shows. */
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
    // Replaces a toast in the same place, since two on top of each other can't be read.
    const elsewhere = this.toasts.filter((other) => other.verticalFactor !== verticalFactor);
    this.toasts = [...elsewhere, toast];
    setTimeout(() => this.removeToast(toast), TOAST_MS);
  }

  /** Call this when new work begins, since toasts about earlier work no longer apply. */
  dismissToasts(): void {
    this.toasts = [];
    this.#lastText = "";
  }

  showNotice(title: string, text: string, open?: () => void): void {
    if (this.#isRepeated(text)) return;
    const notice = { title, text, open };
    this.notice = notice;
    setTimeout(() => this.removeNotice(notice), open ? OFFER_MS : NOTICE_MS);
  }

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

  /**
   * After a deletion, offers to undo it. Gives true if the user wants that, and false once the time is over.
   */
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

  get actionBar(): ActionBar | undefined {
    const offer = this.offers.at(-1);
    return offer?.page === pages.topPage ? offer : undefined;
  }

  dismissActionBar(): void {
    this.offers = [];
  }

  removeNotice(notice: Notice | undefined): void {
    if (this.notice === notice) this.notice = undefined;
  }

  withdraw(offer: ActionBar | undefined): void {
    this.offers = this.offers.filter((other) => other !== offer);
  }

  private removeToast(toast: Toast): void {
    this.toasts = this.toasts.filter((other) => other !== toast);
  }

  /**
   * Whether the same text came just before, as after a double tap. Also remembers the text for the next
   * call.
   */
  #isRepeated(text: string): boolean {
    const time = now();
    if (text === this.#lastText && time - this.#lastTime < REPEAT_WINDOW_MS) return true;
    this.#lastText = text;
    this.#lastTime = time;
    return false;
  }
}

/**
 * Whether the login page is opening. No new toast shows then, since it would most likely be about the missing
 * login.
 */
function isLoginArriving(): boolean {
  return pages.top?.location === "/login" && !pages.top.settled;
}

export const CustomSnackBar = new SnackBar();
