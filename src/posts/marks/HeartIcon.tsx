/*
 * Hands a fixed heart outline to `FillableIcon`, which takes care of fill and size.
 */
import { FillableIcon } from "./FillableIcon";

const OUTLINE =
  "M12 20.2C6.6 16.4 3 13 3 8.9 3 6.1 5.1 4 7.8 4c1.7 0 3.2.8 4.2 2.2C13 4.8 14.5 4 16.2 4 18.9 4 21 6.1 21 8.9c0 4.1-3.6 7.5-9 11.3Z";

export const HeartIcon = (look: { isFilled: boolean; size?: number }) => (
  <FillableIcon outline={OUTLINE} {...look} />
);
