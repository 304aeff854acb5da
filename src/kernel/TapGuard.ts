/** The shortest time in which a person sees something new and taps on it. */
const REACTION_MS = 500;
/** The shortest time in which a person reads what they agree to. */
const DECISION_MS = 1000;
const DOUBLE_TAP_MS = 250;
/** Two taps this close together are meant for the same place. */
const SPOT_PIXELS = 40;
/** A finger that moves farther is dragging something, not tapping. */
const TAP_PIXELS = 8;

type Place = Pick<MouseEvent, "clientX" | "clientY">;

interface Tap extends Place {
  /** When the tap happened. Its event may reach the page later. */
  readonly timeStamp: number;
  readonly button: Element | null;
  /** Where the button was when it was tapped. */
  readonly box: DOMRect | undefined;
  /** What the button was called when it was tapped. */
  readonly name: string | undefined;
  readonly isHasty?: boolean;
}

const isWithin = (pixels: number, one: Place, other: Place) =>
  Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) <= pixels;

function tapOf({ clientX, clientY, timeStamp, target }: MouseEvent): Tap {
  const button = (target as Element).closest("button");
  const name = button?.ariaLabel ?? button?.textContent ?? undefined;
  return { clientX, clientY, timeStamp, button, box: button?.getBoundingClientRect(), name };
}

const isInside = ({ left, right, top, bottom }: DOMRect, { clientX, clientY }: Place) =>
  left <= clientX && clientX <= right && top <= clientY && clientY <= bottom;

/** Whether a second tap hits the same button, or whatever is now in the place of the first. */
const isAimedAlike = (tap: Tap, former: Tap) =>
  isWithin(SPOT_PIXELS, tap, former) ||
  (former.box !== undefined && (tap.button === former.button || isInside(former.box, tap)));

/** The page of a button, even if both have already been removed from the document. */
const pageOf = (button: Element) => button.closest("[data-phase]");

/**
 * Whether two taps hit the same button, with the same name. The back buttons of two pages count as the same,
 * but two buttons on one page never do.
 */
function isSameButton({ button, name }: Tap, former: Tap): boolean {
  if (!name || name !== former.name) return false;
  return button === former.button || pageOf(former.button!)?.contains(button) === false;
}

/** Whether a list has moved since the former tap, so that another of its buttons is in that place. */
const isOnMovedRow = ({ button }: Tap, former: Tap) =>
  button !== null &&
  button !== former.button &&
  former.button?.isConnected === true &&
  pageOf(button) === pageOf(former.button) &&
  !isInside(former.button.getBoundingClientRect(), former);

/**
 * Ignores a second tap in the same place if something new has just appeared on the screen, since the tap may
 * be meant for what was there before. A second tap on the same button counts after `DOUBLE_TAP_MS`.
 */
export class TapGuard {
  isHasty = false;
  /** When the current tap began. `Infinity` for a click by keyboard. */
  #tappedAt = Infinity;
  /** When the last change became visible, or `Infinity` until it is. */
  #seenAt = -Infinity;
  #end: ReturnType<typeof setTimeout> | undefined;
  /** The last tap that counted. */
  #former: Tap | undefined;
  #tap: Tap | undefined;
  #isDropped = false;
  #wentBackAt = -Infinity;
  readonly #tapped = new Set<Element>();

  /** Call this when something new appears on the screen, where the next tap may hit it by mistake. */
  noteChange(): void {
    this.#seenAt = Infinity;
    clearTimeout(this.#end);
    // Tells tests, which may tap faster than people do, that the next tap may be ignored.
    document.documentElement.dataset.tapGuard = "any";
    // Waits until the change is painted, which takes long on a slow phone.
    requestAnimationFrame(() => requestAnimationFrame(() => this.#noteSight()));
  }

  /** Call this when the phone's back, which came at `time`, has closed something. */
  noteBack(time: number): void {
    this.#wentBackAt = time;
  }

  /** Call this when something opens, since whoever went back before that hasn't seen it yet. */
  noteOpening(): void {
    this.#wentBackAt = -Infinity;
  }

  drop(): void {
    this.#isDropped = true;
  }

  /**
   * Whether something shown at `time` was visible long enough for the person to see it before the current
   * tap.
   */
  isAnswerTo(time: number): boolean {
    return time + REACTION_MS <= this.#tappedAt;
  }

  watch(): () => void {
    const ending = new AbortController();
    const options = { capture: true, signal: ending.signal };
    addEventListener("pointerdown", (event) => this.#begin(event), options);
    addEventListener("pointerup", (event) => this.#letGo(event), options);
    // Stops the press as well, since it would take the focus away from a field that has just appeared.
    addEventListener("mousedown", (event) => this.#isLate && this.#stop(event), options);
    addEventListener("click", (event) => this.#click(event), options);
    // After typing, the next tap counts even in the same place, such as one that sends another message.
    addEventListener("keydown", () => (this.#former = undefined), options);
    const removals = new MutationObserver(() => this.#noteRemovals());
    removals.observe(document, { childList: true, subtree: true });
    return () => {
      ending.abort();
      removals.disconnect();
    };
  }

  get #isLate(): boolean {
    if (!this.#comesWithin(REACTION_MS) || this.#isMeantAgain) return false;
    // Whoever has gone back between the taps, and not in one hurry, means what shows now.
    const [tap, former] = [this.#tap!, this.#former!];
    return this.#wentBackAt < former.timeStamp + REACTION_MS || this.#wentBackAt > tap.timeStamp;
  }

  #comesWithin(milliseconds: number): boolean {
    const [tap, former] = [this.#tap, this.#former];
    if (!tap || !former || !isAimedAlike(tap, former)) return false;
    if (isOnMovedRow(tap, former)) return tap.timeStamp < former.timeStamp + milliseconds;
    // The last tap already came after the change and wasn't hasty, so the person has seen what is there.
    if (former.timeStamp > this.#seenAt && !former.isHasty) return false;
    return tap.timeStamp < this.#seenAt + milliseconds;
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

  /** Reports an ignored tap as cancelled to views that already follow the finger. */
  #letGo(event: PointerEvent): void {
    if (!this.#isLate || !isWithin(TAP_PIXELS, event, this.#tap!)) return;
    event.stopPropagation();
    event.target!.dispatchEvent(new PointerEvent("pointercancel", event));
  }

  #click(event: MouseEvent): void {
    this.isHasty = false;
    this.#tappedAt = Infinity;
    // Clicks by keyboard have a `detail` of 0. They always count.
    if (event.detail === 0) return;
    this.#tap ??= tapOf(event);
    this.#tappedAt = this.#tap.timeStamp;
    this.isHasty = this.#comesWithin(DECISION_MS);
    if (this.#isLate || this.#isDropped) this.#stop(event);
    else this.#count(event.target as Element);
    this.#tap = undefined;
    this.#isDropped = false;
  }

  #count(target: Element): void {
    this.#former = { ...this.#tap!, isHasty: this.isHasty };
    const button = target.closest("button");
    if (button) this.#tapped.add(button);
  }

  /**
   * Notes a change when a tapped button has been removed from its page: in a list, the next row moves to its
   * place.
   */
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
