import { partOfScreen, square } from "../../media/ShownSize";

/**
 * The size of a card's cover. The video feed requests this size too, since it is often in the cache already.
 */
export const coverSize = () => partOfScreen(1 / 2, 3 / 4);

/** The size of the avatar below the cover. */
export const FACE_SIZE = square(20);
