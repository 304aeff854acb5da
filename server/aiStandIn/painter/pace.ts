export const FRAMES_PER_SECOND = 24;

/** Frames that are filmed in one go; each part begins with a key frame. */
export const PART = 48;
