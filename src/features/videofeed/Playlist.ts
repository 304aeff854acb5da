import type { Post } from "../../posts/Post";

/** The videos that a feed plays. What is there keeps its place; more comes at the end. */
export interface Playlist {
  readonly videos: readonly Post[];
  /** Where the feed opens. */
  readonly start: number;
  /** Whether the feed goes on by itself when a video has ended. */
  readonly playsOn: boolean;
  /** Brings more. `last` is the video on show. Never rejects; a failure is tried again with the next call. */
  loadMore(last: Post): Promise<void>;
  /**
   * Fetches the list anew, and gives what puts it in the place of the old one. Missing where there is no
   * top to begin from.
   */
  readonly refresh?: () => Promise<() => void>;
}
