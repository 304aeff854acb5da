/** What a person has told the phone, for movements that style sheets don't make. */
export const isMotionUnwanted = () => matchMedia("(prefers-reduced-motion: reduce)").matches;
