import type { Post } from "../../posts/Post";

export interface Playlist {
  readonly videos: readonly Post[];
  readonly start: number;
  /** Whether the feed goes on to the next video by itself. */
  readonly playsOn: boolean;
  /** `last` is the video on show. Never rejects: after a failure, the next call tries again. */
  loadMore(last: Post): Promise<void>;
  /** Fetches new videos, which show once the returned function is called. */
  readonly refresh?: () => Promise<() => void>;
}
