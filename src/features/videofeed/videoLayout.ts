export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Box extends Size {
  readonly left: number;
  readonly top: number;
}

/** Nothing narrower is laid out. */
const NARROWEST = 9 / 16;
/** Videos of about the screen's own shape fill its height, and lose a little at their sides. */
const UPRIGHT = { from: 0.48, to: 0.68 };
/** A wide video sits this much above the middle, in pixels. */
const WIDE_LIFT = 100;
/** From this width over height on, a video is better looked at sideways. */
const SIDEWAYS_FROM = 1.15;

export const isUpright = (aspect: number) => aspect >= UPRIGHT.from && aspect <= UPRIGHT.to;

export const isWide = (aspect: number) => aspect >= SIDEWAYS_FROM;

/** Where a video lies on the screen, over whatever takes `reserve` at the bottom. */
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
  // A low screen has no room for the lift.
  return {
    left: (screen.width - width) / 2,
    top: Math.min(free, Math.max(0, top)),
    width,
    height,
  };
}

/** How much of the screen's height stays above the comments. */
const PREVIEW_SHARE = 0.25;

/**
 * Moves the whole screen so that its video lies in the free space above the comments, small and whole. While they
 * are dragged down, by `drag` pixels, the video grows and stays beside their edge.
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
