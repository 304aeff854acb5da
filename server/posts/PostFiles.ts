import type { ObjectStorage } from "../storage/ObjectStorage";
import type { Store } from "../store";
import type { NewPost, Post } from "./Post";

const SHOWING = `
  SELECT details FROM posts JOIN post_details ON post = position WHERE authorId = @ownerId
  UNION ALL SELECT body FROM documents WHERE collection = 'accounts' AND id = @ownerId
  UNION ALL SELECT content FROM direct_messages WHERE senderId = @ownerId AND type = 'image'`;

export class PostFiles {
  constructor(
    private readonly store: Store,
    private readonly storage: ObjectStorage,
  ) {}

  /**
   * Hides the uploads in deleted posts, as others may know their addresses. Spares files that the author also
   * shows in another post, the profile or a message.
   */
  hide(ownerId: string, deleted: readonly Post[]): void {
    const others = this.store.db.prepare(SHOWING).pluck().all({ ownerId }) as string[];
    for (const key of deleted.flatMap((post) => this.uploadsIn(post)))
      if (!others.some((text) => text.includes(key))) this.storage.hide(key);
  }

  /** Shows the files of a new post again, if they were hidden with an earlier post. */
  show(post: NewPost): void {
    for (const key of this.uploadsIn(post)) this.storage.show(key);
  }

  /** An article's text contains the addresses of its pictures. */
  private uploadsIn({ authorId, coverUrl = "", mediaUrls = [], description = "" }: NewPost) {
    const urls = [coverUrl, ...mediaUrls, ...description.split("\n")];
    return this.storage.uploadsAmong(authorId, urls);
  }
}
