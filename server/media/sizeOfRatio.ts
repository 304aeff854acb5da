import type { Size } from "./svg";

const LONG_SIDE = 1920;

/** The size in pixels for a ratio such as "9:16". Without a ratio, it is that of 16:9. */
export function sizeOfRatio(ratio: string): Size {
  const [, width = 16, height = 9] = /^(\d{1,2}):(\d{1,2})/.exec(ratio)?.map(Number) ?? [];
  const scale = LONG_SIDE / Math.max(width, height, 1);
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
}
