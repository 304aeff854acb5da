/** Whether the person has asked the phone for less motion. Style sheets check that by themselves. */
export const isMotionUnwanted = () => matchMedia("(prefers-reduced-motion: reduce)").matches;
