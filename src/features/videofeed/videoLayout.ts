export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Box extends Size {
  readonly left: number;
  readonly top: number;
}

/** Narrower videos get the same box as a video with this ratio of width to height. */
const NARROWEST = 9 / 16;
/**
 * Videos with a ratio of width to height in this range fill the height above the comment bar, and are cropped
 * if needed.
 */
const UPRIGHT = { from: 0.48, to: 0.68 };
/**
 * If there is room, a video that is at least as wide as high sits this many pixels above the middle of the
 * screen.
 */
const WIDE_LIFT = 100;
/** From this ratio of width to height on, a video can also be watched sideways on the whole screen. */
const SIDEWAYS_FROM = 1.15;

export const isUpright = (aspect: number) => aspect >= UPRIGHT.from && aspect <= UPRIGHT.to;

export const isWide = (aspect: number) => aspect >= SIDEWAYS_FROM;

/** `reserve` is the height of the bar at the bottom of the screen. */
export function videoBox(aspect: number, screen: Size, reserve: number): Box {
  const room = Math.max(180, screen.height - reserve);
  const shape = Math.max(aspect, NARROWEST);
  if (isUpright(shape)) {
    const width = Math.min(screen.width, room * UPRIGHT.to);
    return { left: (screen.width - width) / 2, top: 0, width, height: room };
  }
  const width = Math.min(screen.width, room * shape);
  const height = width / shape;
  const free = room - height;
  const top = (reserve + free) / 2 - liftOf(shape, free);
  // On a low screen, there is no room to lift the video.
  return {
    left: (screen.width - width) / 2,
    top: Math.min(free, Math.max(0, top)),
    width,
    height,
  };
}

/** The share of the screen's height that stays free above the comments. */
const PREVIEW_SHARE = 0.25;

/**
 * Shrinks the screen until its video fits into the free space above the comments. `drag` is how far the
 * comments are dragged down, in pixels.
 */
export function intoPreview(box: Box, screen: Size, reserve: number, drag: number): string {
  const { left, top, width, height } = box;
  const free = screen.height * PREVIEW_SHARE;
  const scale = Math.min(free / height, screen.width / width);
  const x = (screen.width - width * scale) / 2 - left * scale;
  const y = (free - height * scale) / 2 - top * scale;
  const way = Math.max(0, 1 - drag / (screen.height - free - reserve));
  return `translate(${x * way}px, ${y * way}px) scale(${1 - (1 - scale) * way})`;
}

function liftOf(shape: number, free: number): number {
  if (shape >= 1) return WIDE_LIFT;
  return shape <= 0.82 ? Math.min(28, free * 0.18) : 0;
}
