/** So much of a picture may be lost at its edges for the sake of a full screen. */
const MOST_LOST = 0.2;

/** How a picture of this width over height lies on the screen: over all of it, unless that cuts off much. */
export function fitInto(
  { width, height }: { readonly width: number; readonly height: number },
  shape: number,
): "cover" | "contain" {
  const ratio = shape / (width / height);
  return Math.min(ratio, 1 / ratio) >= 1 - MOST_LOST ? "cover" : "contain";
}
