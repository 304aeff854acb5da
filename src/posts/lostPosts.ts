import { Broadcast } from "../kernel/Broadcast";

/** Sends the ids of posts that were deleted, reported or found to be gone in this browser tab. */
export const lostPosts = new Broadcast<string>();
