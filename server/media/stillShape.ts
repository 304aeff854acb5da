import { imageSize } from "image-size";

/** The ratio of a picture's width to its height. */
export function stillShape(bytes: Buffer): number | undefined {
  if (isMoving(bytes)) return undefined;
  try {
    const { width, height, orientation = 1 } = imageSize(bytes);
    const isTurned = orientation > 4;
    return isTurned ? height / width : width / height;
  } catch {
    return undefined;
  }
}

const WEBP_FLAGS = 20;
const MOVING_WEBP = 0b10;

function isMoving(bytes: Buffer): boolean {
  if (bytes.toString("latin1", 8, 16) === "WEBPVP8X")
    return ((bytes[WEBP_FLAGS] ?? 0) & MOVING_WEBP) > 0;
  // A PNG says before its first pixels whether it is animated.
  return bytes.subarray(0, bytes.indexOf("IDAT")).includes("acTL");
}
