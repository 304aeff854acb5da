import type { Point } from "../ui/trackFingers";

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** Where a picture lies: the offset of its middle from the middle of its frame, and its scale. */
export interface Placement extends Point {
  readonly scale: number;
}

export const AT_REST: Placement = { x: 0, y: 0, scale: 1 };

export function naturalSize({ naturalWidth, naturalHeight }: HTMLImageElement): Size {
  return { width: naturalWidth, height: naturalHeight };
}

export function fitInside({ width, height }: Size, box: Size): Size {
  return scaled({ width, height }, Math.min(box.width / width, box.height / height));
}

export function cover({ width, height }: Size, box: Size): Size {
  return scaled({ width, height }, Math.max(box.width / width, box.height / height));
}

const scaled = ({ width, height }: Size, by: number): Size => ({
  width: width * by,
  height: height * by,
});

/** Converts a place for a frame that is `factor` times as wide. */
export function scaledBy(factor: number, { x, y, scale }: Placement): Placement {
  return { x: x * factor, y: y * factor, scale };
}

/** Zooms to the scale `to`, while `point` stays in place. `point` is counted from the frame's middle. */
export function zoomAbout({ x, y, scale }: Placement, point: Point, to: number): Placement {
  const by = to / scale;
  return { x: point.x - (point.x - x) * by, y: point.y - (point.y - y) * by, scale: to };
}

/**
 * The nearest place where a picture leaves no gap in its frame. If the picture is narrower or lower than the
 * frame, it is centred in that direction.
 */
export function settle(place: Placement, picture: Size, frame: Size): Placement {
  const scale = Math.max(place.scale, 1);
  return {
    x: within((picture.width * scale - frame.width) / 2, place.x),
    y: within((picture.height * scale - frame.height) / 2, place.y),
    scale,
  };
}

function within(room: number, offset: number): number {
  const limit = Math.max(room, 0);
  return Math.min(Math.max(offset, -limit), limit);
}

const FAR = { share: 0.18, min: 110, max: 180 };
const FLING_PIXELS_PER_SECOND = 1200;
const FLING_DISTANCE = 24;

export function isThrownAway(distance: number, speed: number, height: number): boolean {
  const far = Math.min(Math.max(height * FAR.share, FAR.min), FAR.max);
  return distance >= far || (speed > FLING_PIXELS_PER_SECOND && distance > FLING_DISTANCE);
}
