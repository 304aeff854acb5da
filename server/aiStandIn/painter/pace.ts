export const FRAMES_PER_SECOND = 24;

/** A film is made in parts of this many frames, by one or more workers. Each part begins with a key frame. */
export const FRAMES_PER_PART = 48;
