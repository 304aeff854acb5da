import { Broadcast } from "../kernel/Broadcast";

/**
 * Tells the id of each post that was deleted or reported on this device, or found gone. Whoever shows posts lets it go:
 *
 *     this.scope.add(lostPosts.listen((id) => this.posts.remove(id)));
 */
export const lostPosts = new Broadcast<string>();
