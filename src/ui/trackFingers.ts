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
  /** A finger rests. What follows of it is neither a tap nor a move. */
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
  element.addEventListener("click", (event) => tracker.keepFromClick(event), {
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
  private taps = 0;
  private lastTap = { time: -Infinity, at: ZERO };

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
    const at = this.fingers.get(event.pointerId);
    if (!at) return;
    this.fingers.delete(event.pointerId);
    if (this.fingers.size > 0) return;

    this.stop();
    const isReleased = event.type === "pointerup";
    const isTap = this.phase === "touching" && event.timeStamp - this.startTime < TAP_MS;
    if (isTap && isReleased) this.tap(event.timeStamp, at);
    this.listener.end?.(isReleased ? this.speedAt(event.timeStamp) : undefined, this.travel);
  }

  /** A finger that held or moved something presses no button where it leaves. */
  keepFromBrowser(event: TouchEvent): void {
    if (this.phase !== "touching" && event.cancelable) event.preventDefault();
  }

  /** Nor does a mouse, whose click can't be told from a keyboard's but by its count. */
  keepFromClick(event: MouseEvent): void {
    if (this.phase !== "touching" && event.detail > 0) event.stopPropagation();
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
    this.phase = "held";
    this.listener.hold?.();
  }

  private leaveTap(phase: Phase): void {
    this.stop();
    this.phase = phase;
  }

  private tap(time: number, at: Point): void {
    const { lastTap } = this;
    const isNext = time - lastTap.time < TAP_MS && length(minus(at, lastTap.at)) < TAP_RADIUS * 5;
    this.taps = isNext ? this.taps + 1 : 1;
    this.lastTap = { time, at };
    this.listener.tap?.(this.taps);
  }

  private speedAt(time: number): Point {
    const recent = this.trail.filter((step) => time - step.time < SPEED_MS);
    const [first, last] = [recent[0], recent.at(-1)];
    if (!first || !last || first === last || time - last.time > REST_MS) return ZERO;
    const seconds = (last.time - first.time) / 1000;
    const { x, y } = minus(last.travel, first.travel);
    return { x: x / seconds, y: y / seconds };
  }
}
