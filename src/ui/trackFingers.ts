export interface Point {
  readonly x: number;
  readonly y: number;
}

export interface FingerMove {
  readonly fingers: number;
  /** In pixels of the viewport. */
  readonly middle: Point;
  /** How far the fingers have moved on average since the last event. */
  readonly by: Point;
  /** Like `by`, but since the first finger came down. */
  readonly travel: Point;
  /** By what factor the fingers have moved apart since the last event. */
  readonly spread: number;
}

export interface FingerListener {
  begin?(): void;
  move?(move: FingerMove): void;
  /** `speed` is in pixels per second, and undefined if the touch was cancelled. */
  end?(speed: Point | undefined, travel: Point): void;
  /** `count` is 2 for the second tap of a double tap. */
  tap?(count: number): void;
  /** Called for a long press, and in place of the context menu. */
  hold?(): void;
}

/** In pixels. A shorter move may be a tap by an unsteady finger. */
const TAP_RADIUS = 8;
const TAP_MS = 300;
const HOLD_MS = 500;
/** A finger's speed is measured over this time before it lifts. */
const SPEED_MS = 100;
/** A finger that hasn't moved for this long before it lifts has a speed of 0. */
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

/** Gestures that the element's `touch-action` allows are left to the browser. */
export function trackFingers(element: HTMLElement, listener: FingerListener): () => void {
  const tracker = new FingerTracker(listener);
  const ending = new AbortController();
  const options = { signal: ending.signal };

  element.addEventListener("pointerdown", (event) => tracker.down(event), options);
  // On the window, since a mouse may leave the element.
  window.addEventListener("pointermove", (event) => tracker.move(event), options);
  window.addEventListener("pointerup", (event) => tracker.up(event), options);
  window.addEventListener("pointercancel", (event) => tracker.up(event), options);
  element.addEventListener("touchend", (event) => tracker.keepFromBrowser(event), options);
  element.addEventListener("contextmenu", (event) => tracker.menu(event), options);
  element.addEventListener("click", (event) => tracker.click(event), {
    ...options,
    capture: true,
  });
  // Without this, the browser may ignore the next tap after a quick move.
  if (getComputedStyle(element).touchAction === "none")
    element.addEventListener("touchmove", (event) => tracker.keepFromBrowser(event), options);
  return () => {
    ending.abort();
    tracker.stop();
  };
}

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

  keepFromBrowser(event: TouchEvent): void {
    if (this.phase !== "touching" && event.cancelable) event.preventDefault();
  }

  /** Clicks by keyboard have a `detail` of 0. */
  click(event: MouseEvent): void {
    if (event.detail === 0) return;
    if (this.phase !== "touching") event.stopPropagation();
    else if (event.timeStamp - this.startTime < TAP_MS) this.listener.tap?.(event.detail);
  }

  /** Some browsers report a long press as a "contextmenu" event. */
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
    if (!first || !last || first.time === last.time || time - last.time > REST_MS) return ZERO;
    const seconds = (last.time - first.time) / 1000;
    const { x, y } = minus(last.travel, first.travel);
    return { x: x / seconds, y: y / seconds };
  }
}
