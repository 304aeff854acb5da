/**
 * Asks anew on every call, so a changed system setting counts from the next call on.
 */
export const isMotionUnwanted = () => matchMedia("(prefers-reduced-motion: reduce)").matches;
