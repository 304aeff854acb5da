import { createContext } from "react";

/** True around pictures that must not load yet. */
export const PicturesWait = createContext(false);
