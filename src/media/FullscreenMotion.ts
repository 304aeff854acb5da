import type { FingerListener, FingerMove, Point } from "../ui/trackFingers";
import { PictureFlight, placeInside, placeOf } from "./PictureFlight";
import { isThrownAway } from "./placement";

type FindImage = () => HTMLImageElement | null | undefined;

export interface FullscreenMotionOptions {
  /** Finds the thumbnail on the page below, out of which the large picture grows. */
  tile?: FindImage;
  picture: FindImage;
  /** Returns false while a drag downwards means something else, such as moving a zoomed picture. */
  mayDrag?: () => boolean;
  /** `count` is 2 for the second tap of a quick pair. */
  onTap?: (count: number) => void;
  onHold?: () => void;
}

/** "passed" once the gesture can no longer drag the picture down. */
type Drag = "undecided" | "dragging" | "passed";

/** A drag counts as downward if it goes down more than this many times as far as sideways. */
const STEEPNESS = 1.15;
/** A picture shrinks while it is dragged down, until it has moved by this share of the stage's height. */
const FULL_DRAG = 0.45;
const SPRING = "220ms cubic-bezier(0.33, 1, 0.68, 1)";
const NO_TRAVEL: Point = { x: 0, y: 0 };

export class FullscreenMotion implements FingerListener {
  private drag: Drag = "undecided";
  private travel = NO_TRAVEL;
  private arrival: PictureFlight | undefined;
  private hiddenTile: HTMLImageElement | undefined;

  constructor(
    private readonly stage: HTMLElement,
    private readonly backdrop: HTMLElement,
    private readonly pictures: () => FullscreenMotionOptions,
    private readonly close: () => void,
  ) {}

  async arrive(): Promise<void> {
    const tile = onScreen(this.pictures().tile?.());
    const picture = this.pictures().picture();
    if (!tile || !picture) return;

    const whole = placeInside(tile, this.stage.getBoundingClientRect());
    const flight = new PictureFlight(tile, placeOf(tile), whole);
    this.arrival = flight;
    this.hideTile(tile);
    this.stage.style.visibility = "hidden";
    await Promise.all([flight.landed, picture.decode().catch(() => {})]);
    if (this.arrival) this.stage.style.visibility = "";
    flight.end();
  }

  async leave(): Promise<void> {
    this.arrival?.end();
    this.arrival = undefined;
    const tile = onScreen(this.pictures().tile?.());
    const picture = onScreen(this.pictures().picture());
    if (!tile || !picture) {
      this.hideTile(undefined);
      this.show({ x: 0, y: this.stage.clientHeight }, "180ms ease-out");
      return;
    }
    this.hideTile(tile);
    const flight = new PictureFlight(picture, placeOf(picture), placeOf(tile));
    this.stage.style.visibility = "hidden";
    await flight.landed;
    this.hideTile(undefined);
    flight.end();
  }

  begin(): void {
    this.drag = "undecided";
  }

  move({ fingers, travel }: FingerMove): void {
    if (this.drag === "undecided") this.drag = this.decide(fingers, travel);
    if (this.drag !== "dragging") return;
    if (fingers > 1) return this.springBack();
    if (!this.stage.dataset.dragging) {
      this.stage.dataset.dragging = "true";
      // Hides the thumbnail, or it would show through the fading backdrop as a second copy.
      this.hideTile(onScreen(this.pictures().tile?.()));
    }
    this.show({ x: travel.x, y: Math.max(travel.y, 0) }, "0s");
  }

  end(speed: Point | undefined): void {
    if (this.drag !== "dragging") return;
    const height = this.stage.clientHeight;
    if (speed && isThrownAway(this.travel.y, speed.y, height)) this.close();
    else this.springBack();
  }

  tap(count: number): void {
    this.pictures().onTap?.(count);
  }

  hold(): void {
    this.pictures().onHold?.();
  }

  private decide(fingers: number, { x, y }: Point): Drag {
    const isSideways = Math.abs(x) > Math.abs(y);
    if (fingers > 1 || isSideways || this.pictures().mayDrag?.() === false) return "passed";
    return y > Math.abs(x) * STEEPNESS ? "dragging" : "undecided";
  }

  private springBack(): void {
    this.drag = "passed";
    delete this.stage.dataset.dragging;
    this.show(NO_TRAVEL, SPRING);
  }

  private show(travel: Point, transition: string): void {
    this.travel = travel;
    const progress = Math.min(travel.y / (this.stage.clientHeight * FULL_DRAG), 1);
    this.stage.style.transition = this.backdrop.style.transition = transition;
    this.stage.style.transform = `translate(${travel.x}px, ${travel.y}px) scale(${1 - 0.08 * progress})`;
    this.backdrop.style.opacity = String(1 - 0.55 * progress);
  }

  private hideTile(tile: HTMLImageElement | undefined): void {
    if (this.hiddenTile) this.hiddenTile.style.visibility = "";
    if (tile) tile.style.visibility = "hidden";
    this.hiddenTile = tile;
  }
}

function onScreen(image: HTMLImageElement | null | undefined): HTMLImageElement | undefined {
  if (!image?.naturalWidth || !image.isConnected) return undefined;
  const { top, bottom, left, right } = image.getBoundingClientRect();
  const isInside = bottom > 0 && top < innerHeight && right > 0 && left < innerWidth;
  return isInside ? image : undefined;
}
