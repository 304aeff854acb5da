export interface Point {
  readonly x: number;
  readonly y: number;
}

export interface FingerMove {
  readonly fingers: number;
  /** The point between the fingers, in pixels of the window. */
  readonly middle: Point;
  /** How far it went since the last move. */
  readonly by: Point;
  /** How far it went since the first finger came down. */
  readonly travel: Point;
  /** By how much the fingers grew apart since the last move: 2 is twice as far. */
  readonly spread: number;
}

export interface FingerListener {
  begin?(): void;
  /** Comes once the fingers have left the place of a tap. */
  move?(move: FingerMove): void;
  /**
   * The last finger is gone, at a speed in pixels per second; none if the system took it away. A quick one
   * may have travelled far without a move.
   */
  end?(speed: Point | undefined, travel: Point): void;
  /** Comes for each tap; the second of a quick pair counts 2. */
  tap?(count: number): void;
  /** A finger rests, or a mouse asks for the menu. What follows of it is neither a tap nor a move. */
  hold?(): void;
}

/** Less is a tap by an unsteady finger. */
const TAP_RADIUS = 8;
const TAP_MS = 300;
const HOLD_MS = 500;
/** What a finger did earlier says nothing about its speed when it leaves. */
const SPEED_MS = 100;
/** A finger that lay still for so long before it left had no speed. */
const REST_MS = 60;

const ZERO: Point = { x: 0, y: 0 };
const minus = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y });
const plus = (a: Point, b: Point): Point => ({ x: a.x + b.x, y: a.y + b.y });
const length = ({ x, y }: Point) => Math.hypot(x, y);

function middleOf(points: readonly Point[]): Point {
  const sum = points.reduce(plus, ZERO);
  return { x: sum.x / points.length, y: sum.y / points.length };
}

function widthOf(points: readonly Point[]): number {
  const middle = middleOf(points);
  return points.reduce((sum, point) => sum + length(minus(point, middle)), 0);
}

/**
 * Tells what the fingers on an element do, however many they are. The element's `touch-action` says
 * which of it the browser leaves to us. Returns what ends it.
 */
export function trackFingers(element: HTMLElement, listener: FingerListener): () => void {
  const tracker = new FingerTracker(listener);
  const ending = new AbortController();
  const options = { signal: ending.signal };

  element.addEventListener("pointerdown", (event) => tracker.down(event), options);
  // A mouse may leave the element, and a touched view may be gone before the finger is.
  window.addEventListener("pointermove", (event) => tracker.move(event), options);
  window.addEventListener("pointerup", (event) => tracker.up(event), options);
  window.addEventListener("pointercancel", (event) => tracker.up(event), options);
  element.addEventListener("touchend", (event) => tracker.keepFromBrowser(event), options);
  element.addEventListener("contextmenu", (event) => tracker.menu(event), options);
  element.addEventListener("click", (event) => tracker.click(event), {
    ...options,
    capture: true,
  });
  // Otherwise it may take a quick move for a fling of its own, and the next tap for what ends it.
  if (getComputedStyle(element).touchAction === "none")
    element.addEventListener("touchmove", (event) => tracker.keepFromBrowser(event), options);
  return () => {
    ending.abort();
    tracker.stop();
  };
}

/** "touching" as long as it may still become a tap. */
type Phase = "touching" | "moving" | "held";

class FingerTracker {
  private readonly fingers = new Map<number, Point>();
  private phase: Phase = "touching";
  private travel = ZERO;
  private trail: { time: number; travel: Point }[] = [];
  private startTime = 0;
  private holdTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly listener: FingerListener) {}

  down(event: PointerEvent): void {
    if (event.button !== 0) return;
    if (this.fingers.size === 0) this.begin(event);
    else this.leaveTap("moving");
    this.fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
  }

  move(event: PointerEvent): void {
    if (!this.fingers.has(event.pointerId) || this.phase === "held") return;
    const before = [...this.fingers.values()];
    this.fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
    const after = [...this.fingers.values()];

    const middle = middleOf(after);
    const by = minus(middle, middleOf(before));
    this.travel = plus(this.travel, by);
    this.trail.push({ time: event.timeStamp, travel: this.travel });

    if (this.phase === "touching") {
      if (length(this.travel) < TAP_RADIUS) return;
      this.leaveTap("moving");
      // What follows moves along with the finger rather than jump to it.
      return;
    }
    const spread = after.length > 1 ? widthOf(after) / Math.max(widthOf(before), 1) : 1;
    this.listener.move?.({ fingers: after.length, middle, by, travel: this.travel, spread });
  }

  up(event: PointerEvent): void {
    if (!this.fingers.delete(event.pointerId) || this.fingers.size > 0) return;

    this.stop();
    const isReleased = event.type === "pointerup";
    this.listener.end?.(isReleased ? this.speedAt(event.timeStamp) : undefined, this.travel);
  }

  /** A finger that held or moved something presses no button where it leaves. */
  keepFromBrowser(event: TouchEvent): void {
    if (this.phase !== "touching" && event.cancelable) event.preventDefault();
  }

  /**
   * Nor does a mouse. A tap counts only here, at its very end: a page that it closes earlier would leave
   * the click to the page below. Only the count tells a mouse's click from a keyboard's.
   */
  click(event: MouseEvent): void {
    if (event.detail === 0) return;
    if (this.phase !== "touching") event.stopPropagation();
    else if (event.timeStamp - this.startTime < TAP_MS) this.listener.tap?.(event.detail);
  }

  /** Some browsers notice by themselves that a finger rests, and some before we do. */
  menu(event: MouseEvent): void {
    if (!this.listener.hold) return;
    event.preventDefault();
    if (this.fingers.size === 0 || this.phase === "touching") this.hold();
  }

  stop(): void {
    clearTimeout(this.holdTimer);
  }

  private begin({ timeStamp }: PointerEvent): void {
    this.phase = "touching";
    this.travel = ZERO;
    this.trail = [{ time: timeStamp, travel: ZERO }];
    this.startTime = timeStamp;
    if (this.listener.hold) this.holdTimer = setTimeout(() => this.hold(), HOLD_MS);
    this.listener.begin?.();
  }

  private hold(): void {
    this.leaveTap("held");
    this.listener.hold?.();
  }

  private leaveTap(phase: Phase): void {
    this.stop();
    this.phase = phase;
  }

  private speedAt(time: number): Point {
    const recent = this.trail.filter((step) => time - step.time < SPEED_MS);
    const [first, last] = [recent[0], recent.at(-1)];
    // Fingers that move together do so at the same time.
    if (!first || !last || first.time === last.time || time - last.time > REST_MS) return ZERO;
    const seconds = (last.time - first.time) / 1000;
    const { x, y } = minus(last.travel, first.travel);
    return { x: x / seconds, y: y / seconds };
  }
}
