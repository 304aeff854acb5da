/*
 * Hands a fixed star outline to `FillableIcon`, which does the drawing.
 */
import { FillableIcon } from "./FillableIcon";

const OUTLINE =
  "M12 3.4l2.65 5.55 6.05.8-4.45 4.2 1.13 6.05L12 17.05 6.62 20l1.13-6.05L3.3 9.75l6.05-.8Z";

export const StarIcon = (look: { isFilled: boolean; size?: number }) => (
  <FillableIcon outline={OUTLINE} {...look} />
);
