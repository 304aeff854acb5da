export const FRAMES_PER_SECOND = 24;

/** A film is made in parts of at most this many frames. Each part begins with a key frame. */
export const FRAMES_PER_PART = 48;
