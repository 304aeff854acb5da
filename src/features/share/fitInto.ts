/** The largest part of a picture that may be cut off, so that it fills the screen. */
const MOST_LOST = 0.2;

/** `shape` is the picture's width divided by its height. */
export function fitInto(
  { width, height }: { readonly width: number; readonly height: number },
  shape: number,
): "cover" | "contain" {
  const ratio = shape / (width / height);
  return Math.min(ratio, 1 / ratio) >= 1 - MOST_LOST ? "cover" : "contain";
}
