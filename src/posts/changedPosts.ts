import { Broadcast } from "../kernel/Broadcast";

/** Tells the id of each post that got or lost comments here, or was shared: its counts are no longer those that were loaded. */
export const changedPosts = new Broadcast<string>();
