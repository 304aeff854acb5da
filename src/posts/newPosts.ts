import { Broadcast } from "../kernel/Broadcast";

/** Tells the id of each post that was published here for the circle. */
export const newPosts = new Broadcast<string>();
