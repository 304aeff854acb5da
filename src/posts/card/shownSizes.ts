import { partOfScreen, square } from "../../media/ShownSize";

/** The video feed requests covers in this size too, since they are often in the cache already. */
export const coverSize = () => partOfScreen(1 / 2, 3 / 4);

/** The size of the avatar below the cover. */
export const FACE_SIZE = square(20);
