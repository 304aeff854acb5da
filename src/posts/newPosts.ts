import { Broadcast } from "../kernel/Broadcast";

/** Sends the id of each post that this browser tab has published and the circle may show. */
export const newPosts = new Broadcast<string>();
