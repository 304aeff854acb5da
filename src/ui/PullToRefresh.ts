import { makeAutoObservable } from "mobx";

/** How far the list moves down for the indicator, in pixels. */
export const OPEN = 40;
/**
 * The refresh begins once the indicator is open by this many pixels. It doesn't wait until the finger lifts.
 */
const ARMED = 5;
const RESISTANCE = 0.4;
/** A shorter move, in pixels, is a tap by an unsteady finger. */
const DRAG_START = 8;

/** The indicator stays open at least this long after a refresh. */
const CLOSE_AFTER_MS = 1000;
/** How long to wait until the indicator has closed. `PagedView` shows new items only after that. */
export const CLOSING_MS = 220;

type Phase = "idle" | "refreshing" | "closing";

export class PullToRefresh {
  distance = 0;
  phase: Phase = "idle";

  /** Where the finger came down, or where it began to pull. */
  #touch: { x: number; y: number; isPull: boolean } | undefined = undefined;
  #isDone = false;
  #timer: ReturnType<typeof setTimeout> | undefined;
  readonly #refresh: () => Promise<void>;

  constructor(refresh: () => Promise<void>) {
    this.#refresh = refresh;
    makeAutoObservable(this);
  }

  get opening(): number {
    return this.phase === "refreshing" ? OPEN : this.distance;
  }

  get isRunning(): boolean {
    return this.phase !== "idle";
  }

  /** Ignores the touch if the list is scrolled down: scrolling back to the top must not refresh. */
  begin(x: number, y: number, scrollTop: number): void {
    if (scrollTop <= 0) this.#touch = { x, y, isPull: false };
  }

  move(x: number, y: number): void {
    const touch = this.#touch;
    if (!touch) return;
    if (touch.isPull) return this.pull((y - touch.y) * RESISTANCE);

    const [across, down] = [Math.abs(x - touch.x), Math.abs(y - touch.y)];
    if (Math.max(across, down) < DRAG_START) return;
    if (across > down) this.end();
    else this.#touch = { x, y, isPull: true };
  }

  end(): void {
    this.#touch = undefined;
    this.distance = 0;
    this.closeSoon();
  }

  stop(): void {
    clearTimeout(this.#timer);
  }

  private pull(distance: number): void {
    if (this.isRunning) return;
    this.distance = Math.min(Math.max(distance, 0), OPEN);
    if (this.distance >= ARMED) void this.run();
  }

  private async run(): Promise<void> {
    this.phase = "refreshing";
    this.#isDone = false;
    await this.#refresh();
    this.finish();
  }

  private finish(): void {
    this.#isDone = true;
    this.closeSoon();
  }

  private closeSoon(): void {
    if (this.phase !== "refreshing" || !this.#isDone || this.#touch) return;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.close(), CLOSE_AFTER_MS);
  }

  private close(): void {
    this.phase = "closing";
    this.#timer = setTimeout(() => this.rest(), CLOSING_MS);
  }

  private rest(): void {
    this.phase = "idle";
  }
}
