import { partOfScreen, square } from "../../media/ShownSize";

/** Of a card's cover, for all who show it: the same copy is then there already. */
export const coverSize = () => partOfScreen(1 / 2, 3 / 4);

/** Of the face below it. */
export const FACE_SIZE = square(20);
