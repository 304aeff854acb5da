import type { Post } from "../../../posts/Post";
import type { Playlist } from "../Playlist";

/** One video, as a link or a search names it. */
export class SinglePlaylist implements Playlist {
  readonly videos: readonly Post[];
  readonly start = 0;
  readonly playsOn = false;

  constructor(post: Post) {
    this.videos = [post];
  }

  async loadMore(): Promise<void> {}
}
