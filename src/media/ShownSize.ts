/**
 * How large a picture shows, in CSS pixels: as wide as that, and cropped if there is a height. "whole" is for
 * viewers, where fingers enlarge it.
 */
export type ShownSize = { readonly width: number; readonly height?: number } | "whole";

export const square = (side: number) => ({ width: side, height: side });

/** A share of the screen's width, for what grows with it. A place with a shape of its own crops the picture. */
export function partOfScreen(share: number, shape?: number): ShownSize {
  // Turning the phone doesn't load all pictures anew.
  const width = Math.min(screen.width, screen.height) * share;
  return shape ? { width, height: width / shape } : { width };
}
