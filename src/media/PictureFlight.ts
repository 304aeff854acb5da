/*
 * Moves a copy of a picture across the screen from one place to another. `placeOf` and
 * `placeInside` measure where a picture is or would be, and a `PictureFlight` animates between two
 * such places as soon as it is constructed. The caller waits for `landed` and then calls `end`,
 * because the copy stays over the page at its target until then.
 */
import { isMotionUnwanted } from "../platform/isMotionUnwanted";
import { fitInside, naturalSize } from "./placement";

interface Box {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** In pixels of the viewport. */
export interface Place extends Box {
  readonly rounding: number;
}

/** The steps of a flight. With only one, the picture would look distorted on the way. */
const STEPS = 16;

/** The rectangle that a picture fills now. With `object-fit: contain` it may be smaller than the element. */
export function placeOf(image: HTMLImageElement): Place {
  const box = image.getBoundingClientRect();
  if (getComputedStyle(image).objectFit === "contain") return placeInside(image, box);
  const { x, y, width, height } = box;
  return { x, y, width, height, rounding: roundingOf(image, width) };
}

/**
 * Centres the fitted picture in the box: a fitted size of 400 × 300 in a box of 400 × 800 starts
 * 250 pixels below the top of the box.
 */
export function placeInside(image: HTMLImageElement, box: Box): Place {
  const { width, height } = fitInside(naturalSize(image), box);
  const [x, y] = [box.x + (box.width - width) / 2, box.y + (box.height - height) / 2];
  return { x, y, width, height, rounding: 0 };
}

/** Finds the radius of the corners, which may come from an ancestor no wider than the picture. */
function roundingOf(element: Element, width: number): number {
  const radius = getComputedStyle(element).borderTopLeftRadius;
  // A percentage counts from the width: 50% of 120 pixels gives 60.
  const pixels = Number.parseFloat(radius) * (radius.endsWith("%") ? width / 100 : 1);
  const frame = element.parentElement;
  // The extra pixel allows for `clientWidth` being rounded. A picture 120 wide without corners of
  // its own takes the 8 pixels of a tile as wide as itself, but a row 360 wide ends the search
  // with 0.
  if (pixels > 0 || !frame || frame.clientWidth > width + 1) return pixels;
  return roundingOf(frame, width);
}

export class PictureFlight {
  readonly landed: Promise<unknown>;
  private readonly frame = document.createElement("div");

  constructor(image: HTMLImageElement, from: Place, to: Place) {
    const copy = image.cloneNode() as HTMLImageElement;
    // The frame has the picture's own shape and the larger of both widths, so that flying mostly
    // scales it down. The picture must have loaded, or its natural size of 0 makes the height NaN.
    const width = Math.max(from.width, to.width);
    const height = (width * image.naturalHeight) / image.naturalWidth;
    Object.assign(this.frame.style, {
      position: "fixed",
      inset: "0 auto auto 0",
      width: `${width}px`,
      height: `${height}px`,
      overflow: "hidden",
      transformOrigin: "0 0",
      pointerEvents: "none",
    });
    copy.style.cssText = "width: 100%; height: 100%";
    copy.decoding = "sync";
    this.frame.append(copy);
    document.body.append(this.frame);

    const frames: Keyframe[] = [];
    const copies: Keyframe[] = [];
    for (let step = 0; step <= STEPS; step++) {
      const place = between(from, to, step / STEPS);
      const [x, y] = [place.width / width, place.height / height];
      // The frame is squeezed to the place, and the copy is scaled back so that it covers the
      // frame undistorted. For a frame of 400 × 300 at a place of 100 × 100, x is 0.25 and y is
      // 0.333; the copy gets 1.333 and 1, so it is drawn 133 × 100 and the frame cuts off its
      // sides equally.
      const covering = Math.max(x, y);
      frames.push({ transform: `translate(${place.x}px, ${place.y}px) scale(${x}, ${y})` });
      copies.push({ transform: `scale(${covering / x}, ${covering / y})` });
    }
    const timing: KeyframeAnimationOptions = {
      duration: isMotionUnwanted() ? 1 : 280,
      easing: "cubic-bezier(0.2, 0, 0, 1)",
      fill: "forwards",
    };
    // The frame's scaling shrinks its corners too, so they are enlarged beforehand: 8 pixels at a
    // place 100 wide become 32 in a frame 400 wide. Both axes need their own radius, as they scale
    // differently.
    const corners = [from, to].map(
      (place) =>
        `${(place.rounding * width) / place.width}px / ${(place.rounding * height) / place.height}px`,
    );
    this.frame.animate({ borderRadius: corners }, timing);
    this.landed = Promise.all([
      this.frame.animate(frames, timing).finished,
      copy.animate(copies, timing).finished,
    ]);
  }

  end(): void {
    this.frame.remove();
  }
}

function between(from: Box, to: Box, share: number): Box {
  const mix = (a: number, b: number) => a + (b - a) * share;
  return {
    x: mix(from.x, to.x),
    y: mix(from.y, to.y),
    width: mix(from.width, to.width),
    height: mix(from.height, to.height),
  };
}
