import { Broadcast } from "../kernel/Broadcast";

/**
 * Sends the id of each post that was deleted, reported or found to be gone in this browser tab. All lists of
 * posts must remove it:
 *
 *     this.scope.add(lostPosts.listen((id) => this.posts.remove(id)));
 */
export const lostPosts = new Broadcast<string>();
