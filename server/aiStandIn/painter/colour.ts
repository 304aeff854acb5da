export { mix } from "../../media/svg";

export type Rgb = readonly [red: number, green: number, blue: number];

/**
 * Reads the six digits after the `#` and ignores any opacity behind them: "#ff8000" gives 255, 128
 * and 0.
 */
export const rgbOf = (colour: string): Rgb => {
  const value = parseInt(colour.slice(1, 7), 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
};

export const hexOf = (channels: Rgb): string =>
  `#${channels
    .map((each) =>
      Math.round(Math.min(255, Math.max(0, each)))
        .toString(16)
        .padStart(2, "0"),
    )
    .join("")}`;

/** How a colour looks in coloured light. */
export function under(colour: string, light: string): string {
  const [a, b] = [rgbOf(colour), rgbOf(light)];
  return hexOf([0, 1, 2].map((at) => (a[at]! * b[at]!) / 255) as unknown as Rgb);
}

/**
 * Replaces an opacity that the colour already has, and limits the new one to 0 to 1: 0.34 becomes
 * 87, written as "57".
 */
export const clear = (colour: string, opacity: number): string =>
  `${colour.slice(0, 7)}${Math.round(Math.min(1, Math.max(0, opacity)) * 255)
    .toString(16)
    .padStart(2, "0")}`;

export const mixRgb = (from: Rgb, to: Rgb, share: number): Rgb => [
  from[0] + (to[0] - from[0]) * share,
  from[1] + (to[1] - from[1]) * share,
  from[2] + (to[2] - from[2]) * share,
];

/** Goes smoothly from 0 at `from` to 1 at `to`. */
export function soft(from: number, to: number, value: number): number {
  // `from` may be the larger one, which turns the slope round: `soft(30, 22, 26)` is 0.5 and
  // anything below 22 gives 1. The two must differ.
  const share = Math.min(1, Math.max(0, (value - from) / (to - from)));
  return share * share * (3 - 2 * share);
}
