const YUAN = /^(\d+\.?\d{0,2}|\.\d{1,2})$/;
/** What a script or a face may cost at most, in yuan, as the markets allow. */
const HIGHEST_PRICE = 100_000;

/** A price as typed: empty means free, and `NaN` is for what is no price. */
export function priceIn(typed: string): number {
  const price = typed.trim();
  if (!price) return 0;
  return YUAN.test(price) && Number(price) <= HIGHEST_PRICE ? Number(price) : NaN;
}
