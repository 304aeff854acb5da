import { Broadcast } from "../kernel/Broadcast";

/** Sends the ids of posts that this browser tab has published and the circle may show. */
export const newPosts = new Broadcast<string>();
