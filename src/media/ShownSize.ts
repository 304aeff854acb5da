/** A picture's size on the screen, in CSS pixels. "whole" loads the full picture, as for zooming. */
export type ShownSize = { readonly width: number; readonly height?: number } | "whole";

export const square = (side: number) => ({ width: side, height: side });

/** A share of the screen's width, such as 1/2 for two columns. `shape` is width divided by height. */
export function partOfScreen(share: number, shape?: number): ShownSize {
  // Takes the shorter side of the screen, so that turning the phone doesn't load the pictures again.
  const width = Math.min(screen.width, screen.height) * share;
  return shape ? { width, height: width / shape } : { width };
}
