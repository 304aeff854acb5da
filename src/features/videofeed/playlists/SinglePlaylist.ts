import { forgetPost, getPostById } from "../../../posts/calls/postById";
import type { Post } from "../../../posts/Post";
import type { Playlist } from "../Playlist";

export class SinglePlaylist implements Playlist {
  readonly videos: readonly Post[];
  readonly start = 0;
  readonly playsOn = false;

  constructor(post: Post) {
    this.videos = [post];
  }

  async loadMore(): Promise<void> {}

  /** Loads the post for the feed, which then takes it from `getPostById`. */
  async refresh(): Promise<() => void> {
    const { id } = this.videos[0]!;
    forgetPost(id);
    await getPostById(id);
    return () => {};
  }
}
