const YUAN = /^(\d+\.?\d{0,2}|\.\d{1,2})$/;
/** As the markets allow. */
const HIGHEST = 100_000;

/** A price as typed: empty means free, and `NaN` is for what is no price. */
export function yuanIn(typed: string): number {
  const price = typed.trim();
  if (!price) return 0;
  return YUAN.test(price) && Number(price) <= HIGHEST ? Number(price) : NaN;
}
