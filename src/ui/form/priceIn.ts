const YUAN = /^(\d+\.?\d{0,2}|\.\d{1,2})$/;
/** The highest price in yuan for a script or a face. */
const HIGHEST_PRICE = 100_000;

/** Gives 0 for an empty text, and `NaN` for anything but a price or for one that is too high. */
export function priceIn(typed: string): number {
  const price = typed.trim();
  if (!price) return 0;
  return YUAN.test(price) && Number(price) <= HIGHEST_PRICE ? Number(price) : NaN;
}
