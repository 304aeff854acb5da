import { observable } from "mobx";

/** The aspect ratios of the videos that have loaded so far, by address. */
export const videoShapes = observable.map<string, number>();
