import type { FingerListener, FingerMove, Point } from "../ui/trackFingers";
import { AT_REST, type Placement, scaledBy, settle, type Size, zoomAbout } from "./placement";

/** A picture that is pulled past its edge follows the finger by this share only. */
const GIVE = 0.35;
const COAST_SECONDS = 0.13;
const REST = "transform 600ms cubic-bezier(0.22, 1, 0.36, 1)";
const RESET = "transform 300ms ease-in-out";

interface Limits {
  min: number;
  max: number;
  /** Returns the picture's size at scale 1 within a frame. */
  sizeIn: (frame: Size) => Size;
}

export class PictureMotion implements FingerListener {
  private place = AT_REST;

  constructor(
    private readonly element: HTMLElement,
    private readonly frame: HTMLElement,
    private readonly limits: Limits,
  ) {}

  get image(): HTMLImageElement | null {
    return this.element.querySelector("img");
  }

  get settled(): Placement {
    return settle(this.place, this.limits.sizeIn(this.frameSize), this.frameSize);
  }

  /** Whether the picture is wider or higher than its frame, so that a single finger can move it. */
  get hasRoom(): boolean {
    const frame = this.frameSize;
    const picture = this.limits.sizeIn(frame);
    const { scale } = this.place;
    return picture.width * scale > frame.width + 1 || picture.height * scale > frame.height + 1;
  }

  /** Reads where the picture is now, since it may still be moving after the last touch. */
  begin(): void {
    const { a, e, f } = new DOMMatrix(getComputedStyle(this.element).transform);
    this.element.style.willChange = "transform";
    this.place = { x: e, y: f, scale: a };
    this.place = this.pulledBy(1 / GIVE);
    this.show("none");
  }

  move({ fingers, middle, by, spread }: FingerMove): void {
    if (fingers === 1 && !this.hasRoom) return;
    const { min, max } = this.limits;
    const scale = Math.min(Math.max(this.place.scale * spread, min), max);
    const frame = this.frame.getBoundingClientRect();
    const held = {
      x: middle.x - by.x - frame.x - frame.width / 2,
      y: middle.y - by.y - frame.y - frame.height / 2,
    };
    const { x, y } = zoomAbout(this.place, held, scale);
    this.place = { x: x + by.x, y: y + by.y, scale };
    this.show("none");
  }

  end(speed: Point = { x: 0, y: 0 }): void {
    const { x, y, scale } = this.place;
    this.place = { x: x + speed.x * COAST_SECONDS, y: y + speed.y * COAST_SECONDS, scale };
    this.rest(this.settled, REST);
  }

  reset(): void {
    this.rest(AT_REST, RESET);
  }

  put(place: Placement): void {
    this.place = place;
    this.rest(this.settled, "none");
  }

  /** Call this when the frame has become `by` times as wide. */
  resize(by: number): void {
    this.put(scaledBy(by, this.place));
  }

  private get frameSize(): Size {
    return { width: this.frame.clientWidth, height: this.frame.clientHeight };
  }

  private rest(place: Placement, transition: string): void {
    this.place = place;
    this.show(transition);
    // With `will-change`, the browser wouldn't draw a zoomed picture anew, and it would look blurred.
    this.element.style.willChange = "";
  }

  private show(transition: string): void {
    const { x, y, scale } = this.pulledBy(GIVE);
    this.element.style.transition = transition;
    this.element.style.transform = `translate(${x}px, ${y}px) scale(${scale})`;
  }

  /**
   * `GIVE` makes a picture that is pulled past its edge move less than the finger. `1 / GIVE` undoes that.
   */
  private pulledBy(part: number): Placement {
    const { place, settled } = this;
    return {
      x: settled.x + (place.x - settled.x) * part,
      y: settled.y + (place.y - settled.y) * part,
      scale: place.scale,
    };
  }
}
