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
}
