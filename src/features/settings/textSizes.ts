/** `name` is the key of the size's label in `S`. */
export const TEXT_SIZES = [
  { scale: 0.9, name: "fontSizeSmall" },
  { scale: 1, name: "fontSizeStandard" },
  { scale: 1.1, name: "fontSizeMedium" },
  { scale: 1.2, name: "fontSizeLarge" },
  { scale: 1.3, name: "fontSizeLarger" },
  { scale: 1.4, name: "fontSizeBig" },
  { scale: 1.5, name: "fontSizeHuge" },
] as const;

/**
 * Returns an index into TEXT_SIZES, not a scale: 1.12 lies nearest to 1.1 and gives 2, while 3
 * gives 6, the last size.
 */
export function nearestTextSize(scale: number): number {
  const distances = TEXT_SIZES.map((size) => Math.abs(size.scale - scale));
  // With equal distances, indexOf takes the first and so the smaller size. NaN gives -1.
  return distances.indexOf(Math.min(...distances));
}
