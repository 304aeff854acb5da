/** Nobody sees something new, makes up their mind and taps on it in less. */
const REACTION_MS = 500;
/** What can't be taken back is read first. */
const DECISION_MS = 1000;
/** Whoever means the same button twice lets go of it in between. What comes sooner is one tap of a shaky hand. */
const DOUBLE_TAP_MS = 250;
/** So far apart a thumb comes down that means the same place. */
const SPOT_PIXELS = 40;
/** A finger that goes farther moves something. */
const TAP_PIXELS = 8;

type Place = Pick<MouseEvent, "clientX" | "clientY">;

interface Tap extends Place {
  /** When the finger came down, however late the page hears of it. */
  readonly timeStamp: number;
  /** The one that it hits, if any. */
  readonly button: Element | null;
  /** What the button was called when it was tapped. */
  readonly name: string | undefined;
  /** Whoever made it had hardly seen what it hit. */
  readonly isHasty?: boolean;
}

const isWithin = (pixels: number, one: Place, other: Place) =>
  Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) <= pixels;

function tapOf({ clientX, clientY, timeStamp, target }: MouseEvent): Tap {
  const button = (target as Element).closest("button");
  const name = button?.ariaLabel ?? button?.textContent ?? undefined;
  return { clientX, clientY, timeStamp, button, name };
}

/** Also of a button that has gone together with its page. */
const pageOf = (button: Element) => button.closest("[data-phase]");

/** Whether two taps hit one button, or alike ones on two pages. Those of two rows in a list do different things. */
function isSameButton({ button, name }: Tap, former: Tap): boolean {
  if (!name || name !== former.name) return false;
  return button === former.button || pageOf(former.button!)?.contains(button) === false;
}

/**
 * Ignores a tap that comes too soon after something new has appeared under the finger: a page, a sheet, or
 * what lay below them. Whoever taps twice meant what was there before, unless the same button is there again,
 * as when they go back twice. Only a tap in the place of the last one is ignored, and never a swipe, a long
 * press or a key.
 */
export class TapGuard {
  /**
   * Whether the tap of this moment comes too soon for a "yes" to what can't be taken back, whatever the button
   * is called.
   */
  isHasty = false;
  /** When the tap of this moment began. A key is pressed without haste. */
  #tappedAt = Infinity;
  /** When the last change came in sight. */
  #seenAt = -Infinity;
  #end: ReturnType<typeof setTimeout> | undefined;
  /** The last one that counted. */
  #former: Tap | undefined;
  #tap: Tap | undefined;
  #isDropped = false;
  /** The buttons that were tapped and are still there. */
  readonly #tapped = new Set<Element>();

  /** To be called when something else has come to lie under the finger. */
  noteChange(): void {
    this.#seenAt = Infinity;
    clearTimeout(this.#end);
    // Tells tests, which may tap faster than people do, that the next tap may be ignored.
    document.documentElement.dataset.tapGuard = "any";
    // A slow phone shows it much later.
    requestAnimationFrame(() => requestAnimationFrame(() => this.#noteSight()));
  }

  /** To be called when what the tap of this moment was meant for has just become something else. */
  drop(): void {
    this.#isDropped = true;
  }

  /** Whether its person can have seen what was shown at `time` before they tapped. */
  isAnswerTo(time: number): boolean {
    return time + REACTION_MS <= this.#tappedAt;
  }

  /** Begins to look at each tap before anything else does. Returns what ends it. */
  watch(): () => void {
    const ending = new AbortController();
    const options = { capture: true, signal: ending.signal };
    addEventListener("pointerdown", (event) => this.#begin(event), options);
    addEventListener("pointerup", (event) => this.#letGo(event), options);
    // Already the press would take the focus away from a field that has just appeared.
    addEventListener("mousedown", (event) => this.#isLate && this.#stop(event), options);
    addEventListener("click", (event) => this.#click(event), options);
    // Whoever has typed in between means the next tap, such as the one that sends another word.
    addEventListener("keydown", () => (this.#former = undefined), options);
    const removals = new MutationObserver(() => this.#noteRemovals());
    removals.observe(document, { childList: true, subtree: true });
    return () => {
      ending.abort();
      removals.disconnect();
    };
  }

  get #isLate(): boolean {
    return this.#comesWithin(REACTION_MS) && !this.#isMeantAgain;
  }

  /** Whether the tap comes in the place of the last one, and so soon after what it hits has come in sight. */
  #comesWithin(milliseconds: number): boolean {
    const [tap, former] = [this.#tap, this.#former];
    if (!tap || !former) return false;
    // They have tapped there before, and knew on what.
    if (former.timeStamp > this.#seenAt && !former.isHasty) return false;
    return tap.timeStamp < this.#seenAt + milliseconds && isWithin(SPOT_PIXELS, tap, former);
  }

  get #isMeantAgain(): boolean {
    const [tap, former] = [this.#tap!, this.#former!];
    return isSameButton(tap, former) && tap.timeStamp - former.timeStamp >= DOUBLE_TAP_MS;
  }

  #noteSight(): void {
    const { dataset } = document.documentElement;
    this.#seenAt = performance.now();
    clearTimeout(this.#end);
    this.#end = setTimeout(() => {
      dataset.tapGuard = "decisions";
      this.#end = setTimeout(() => delete dataset.tapGuard, DECISION_MS - REACTION_MS);
    }, REACTION_MS);
  }

  #begin(event: PointerEvent): void {
    this.#tap = tapOf(event);
    this.#isDropped = false;
  }

  /** Cancels the touch of an ignored tap, for views that follow the finger from its first touch on. */
  #letGo(event: PointerEvent): void {
    if (!this.#isLate || !isWithin(TAP_PIXELS, event, this.#tap!)) return;
    event.stopPropagation();
    event.target!.dispatchEvent(new PointerEvent("pointercancel", event));
  }

  #click(event: MouseEvent): void {
    this.isHasty = false;
    this.#tappedAt = Infinity;
    // A keyboard's has no place.
    if (event.detail === 0) return;
    // A busy phone may have told of this finger before it told of the last one's tap.
    this.#tap ??= tapOf(event);
    this.#tappedAt = this.#tap.timeStamp;
    this.isHasty = this.#comesWithin(DECISION_MS);
    if (this.#isLate || this.#isDropped) this.#stop(event);
    else this.#count(event.target as Element);
    this.#tap = undefined;
    this.#isDropped = false;
  }

  /** Remembers a tap that counted. */
  #count(target: Element): void {
    this.#former = { ...this.#tap!, isHasty: this.isHasty };
    const button = target.closest("button");
    if (button) this.#tapped.add(button);
  }

  /** Notes a change when a tapped button has gone, however late. In a list, the next row takes its place. */
  #noteRemovals(): void {
    for (const button of this.#tapped) {
      if (button.isConnected) continue;
      this.#tapped.delete(button);
      if (!pageOf(button)) this.noteChange();
    }
  }

  #stop(event: MouseEvent): void {
    event.preventDefault();
    event.stopPropagation();
  }
}

export const tapGuard = new TapGuard();
