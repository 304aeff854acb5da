import type { FingerListener, FingerMove, Point } from "../ui/trackFingers";
import { AT_REST, type Placement, scaledBy, settle, type Size, zoomAbout } from "./placement";

/** How much of a way beyond the edge a picture follows, so that the edge can be felt. */
const GIVE = 0.35;
/** For so long a picture would go on at its speed; the curve of its rest starts off about as fast. */
const COAST_SECONDS = 0.13;
const REST = "transform 600ms cubic-bezier(0.22, 1, 0.36, 1)";
const RESET = "transform 300ms ease-in-out";

interface Limits {
  min: number;
  max: number;
  /** The picture's size at scale 1 in a frame of this size. */
  sizeIn: (frame: Size) => Size;
}

/**
 * Lets fingers move and zoom a picture, which has its middle where its frame has it. It always comes
 * to rest where it leaves no gap.
 */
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

  /** Where the picture lies once it has come to rest. */
  get settled(): Placement {
    return settle(this.place, this.limits.sizeIn(this.frameSize), this.frameSize);
  }

  /** Whether a single finger has anything to move. */
  get hasRoom(): boolean {
    const frame = this.frameSize;
    const picture = this.limits.sizeIn(frame);
    const { scale } = this.place;
    return picture.width * scale > frame.width + 1 || picture.height * scale > frame.height + 1;
  }

  /** Catches a picture that may still be on its way. */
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

  /** Has the picture lie there from the start, or as near as leaves no gap. */
  put(place: Placement): void {
    this.place = place;
    this.rest(this.settled, "none");
  }

  /** To be called when the frame is so many times as wide as before. */
  resize(by: number): void {
    this.put(scaledBy(by, this.place));
  }

  private get frameSize(): Size {
    return { width: this.frame.clientWidth, height: this.frame.clientHeight };
  }

  private rest(place: Placement, transition: string): void {
    this.place = place;
    this.show(transition);
    // Left on, it would keep the pixels of the former size.
    this.element.style.willChange = "";
  }

  private show(transition: string): void {
    const { x, y, scale } = this.pulledBy(GIVE);
    this.element.style.transition = transition;
    this.element.style.transform = `translate(${x}px, ${y}px) scale(${scale})`;
  }

  /** What lies beyond the edges, at a part of its way. */
  private pulledBy(part: number): Placement {
    const { place, settled } = this;
    return {
      x: settled.x + (place.x - settled.x) * part,
      y: settled.y + (place.y - settled.y) * part,
      scale: place.scale,
    };
  }
}
