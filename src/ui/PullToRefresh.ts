import { makeAutoObservable } from "mobx";

/** How far the indicator opens, in pixels. */
export const OPEN = 40;
/** From here on the refresh begins, with the finger still down. */
const ARMED = 5;
/** The list follows the finger only part of the way. */
const RESISTANCE = 0.4;
/** Less is a tap by an unsteady finger. */
const DRAG_START = 8;

/** Lets the eye rest on the indicator before anything moves. */
const CLOSE_AFTER_MS = 1000;
/** The new posts show once the indicator has closed. */
export const CLOSING_MS = 220;

type Phase = "idle" | "refreshing" | "closing";

/** A finger pulls the top of a list down to have newer posts. The list stands still until all is over. */
export class PullToRefresh {
  distance = 0;
  phase: Phase = "idle";

  /** Where the finger came down, then where it began to pull; none for one that does something else. */
  #touch: { x: number; y: number; isPull: boolean } | undefined = undefined;
  #isDone = false;
  #timer: ReturnType<typeof setTimeout> | undefined;
  readonly #refresh: () => Promise<void>;

  constructor(refresh: () => Promise<void>) {
    this.#refresh = refresh;
    makeAutoObservable(this);
  }

  /** How far the indicator is open. */
  get opening(): number {
    return this.phase === "refreshing" ? OPEN : this.distance;
  }

  get isRunning(): boolean {
    return this.phase !== "idle";
  }

  /** Only at the top: who scrolls back there and a little further wants no other posts. */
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

  /** For a list that goes away. */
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

  /** Both the posts and the finger must be through. */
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
