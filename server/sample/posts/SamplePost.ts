/** A post as we write it down; `addSamplePosts` turns it into a real one. */
export interface SamplePost {
  /** The author's name. */
  readonly by: string;
  readonly title: string;
  readonly text?: string;
  /** A video by its name in `media/films/`. */
  readonly film?: string;
  /** What stands for the film in lists, in `media/covers/`, where its own beginning wouldn't do. */
  readonly cover?: string;
  /** The same video is there as a playlist too, in a folder with its name. */
  readonly isStreamed?: true;
  /** Pictures by their names in `media/pictures/`, the cover first. */
  readonly pictures?: readonly string[];
  readonly tags: readonly string[];
  /** Where it was taken, for those who look at what is near. */
  readonly city?: string;
  readonly daysAgo: number;
  /** How much it was noticed, from 1 (friends) to 5 (everybody). */
  readonly heat: 1 | 2 | 3 | 4 | 5;
  /** What an AI picture or video was made from. */
  readonly prompt?: string;
  /**
   * What people said, one remark a line: "name：words". A line with ">" in front answers the thread
   * above it, "> name@other：words" a certain person in it.
   */
  readonly talk?: string;
}
