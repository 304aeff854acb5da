import { Broadcast } from "../kernel/Broadcast";

/**
 * Sends the id of each post whose counts may have changed in this browser tab, by a new or deleted comment
 * or by sharing.
 */
export const changedPosts = new Broadcast<string>();
