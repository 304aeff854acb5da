import { observable } from "mobx";

/** Width over height, by the video's address. */
export const videoShapes = observable.map<string, number>();
