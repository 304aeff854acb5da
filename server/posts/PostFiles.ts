import type { ObjectStorage } from "../storage/ObjectStorage";
import type { Store } from "../store";
import type { NewPost, Post } from "./Post";

/** All in which others may see what somebody has uploaded. */
const SHOWING = `
  SELECT details FROM posts JOIN post_details ON post = position WHERE authorId = @ownerId
  UNION ALL SELECT body FROM documents WHERE collection = 'accounts' AND id = @ownerId
  UNION ALL SELECT content FROM direct_messages WHERE senderId = @ownerId AND type = 'image'`;

/**
 * What people have uploaded for their posts. Whoever has seen a post may know where its files lie, and finds
 * nothing there once it is deleted. Works made by AI stay where they are: their owner still has them.
 */
export class PostFiles {
  constructor(
    private readonly store: Store,
    private readonly storage: ObjectStorage,
  ) {}

  /** For deleted posts of one author, whose other things keep the files that they show too. */
  hide(ownerId: string, deleted: readonly Post[]): void {
    const others = this.store.db.prepare(SHOWING).pluck().all({ ownerId }) as string[];
    for (const key of deleted.flatMap((post) => this.uploadsIn(post)))
      if (!others.some((text) => text.includes(key))) this.storage.hide(key);
  }

  /** For a new post: an earlier one with the same files may have been deleted. */
  show(post: NewPost): void {
    for (const key of this.uploadsIn(post)) this.storage.show(key);
  }

  /** An article names its pictures in its text. */
  private uploadsIn({ authorId, coverUrl = "", mediaUrls = [], description = "" }: NewPost) {
    const urls = [coverUrl, ...mediaUrls, ...description.split("\n")];
    return this.storage.uploadsAmong(authorId, urls);
  }
}
