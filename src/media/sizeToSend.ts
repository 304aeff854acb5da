/*
 * Computes the size at which to send a picture, keeping its proportions up to rounding and never
 * enlarging it.
 */
import type { Size } from "./placement";

const LONGEST_SIDE = 1920;
/** Long pictures may hold text, which must stay legible. */
const LONG = { shorterSide: 1080, pixels: 16e6 };

export function sizeToSend({ width, height }: Size, longestSide = LONGEST_SIDE): Size {
  const [shorter, longer] = [Math.min(width, height), Math.max(width, height)];
  const isLong = longer > 2 * shorter;
  // For 1170 × 40,000, the pixel limit is the strictest: √(16 / 46.8) ≈ 0.585.
  const scale = isLong
    ? Math.min(LONG.shorterSide / shorter, Math.sqrt(LONG.pixels / (width * height)), 1)
    : Math.min(longestSide / longer, 1);
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
}
