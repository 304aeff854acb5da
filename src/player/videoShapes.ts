import { observable } from "mobx";

/** Width over height of each video that was here, by its address: its next place has that shape at once. */
export const videoShapes = observable.map<string, number>();
