import type { ObjectStorage } from "../storage/ObjectStorage";
import type { Store } from "../store";
import type { NewPost, Post } from "./Post";

/** Everything in which others may see a person's uploads: posts, the profile and messages. */
const SHOWING = `
  SELECT details FROM posts JOIN post_details ON post = position WHERE authorId = @ownerId
  UNION ALL SELECT body FROM documents WHERE collection = 'accounts' AND id = @ownerId
  UNION ALL SELECT content FROM direct_messages WHERE senderId = @ownerId AND type = 'image'`;

/**
 * Hides the uploaded files of deleted posts, as anybody who has seen a post may know their addresses. Works
 * made by AI stay where they are, since their owner still has them.
 */
export class PostFiles {
  constructor(
    private readonly store: Store,
    private readonly storage: ObjectStorage,
  ) {}

  /** Hides the files of one author's deleted posts, except those that the author still shows elsewhere. */
  hide(ownerId: string, deleted: readonly Post[]): void {
    const others = this.store.db.prepare(SHOWING).pluck().all({ ownerId }) as string[];
    for (const key of deleted.flatMap((post) => this.uploadsIn(post)))
      if (!others.some((text) => text.includes(key))) this.storage.hide(key);
  }

  /** Shows the files of a new post again, as an earlier one with the same files may have been deleted. */
  show(post: NewPost): void {
    for (const key of this.uploadsIn(post)) this.storage.show(key);
  }

  /** Finds a post's uploads by their addresses. An article has those of its pictures in its text. */
  private uploadsIn({ authorId, coverUrl = "", mediaUrls = [], description = "" }: NewPost) {
    const urls = [coverUrl, ...mediaUrls, ...description.split("\n")];
    return this.storage.uploadsAmong(authorId, urls);
  }
}
