export const FRAMES_PER_SECOND = 24;

/** A film is made in parts of at most this many frames. */
export const FRAMES_PER_PART = 48;
