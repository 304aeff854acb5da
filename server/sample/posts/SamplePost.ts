export interface SamplePost {
  readonly by: string;
  readonly title: string;
  readonly text?: string;
  readonly film?: string;
  readonly cover?: string;
  /** Set if the video is there as an HLS playlist too, in a folder with its name. */
  readonly isStreamed?: true;
  /** The pictures, the cover first: by their names in `media/pictures/`, or by address. */
  readonly pictures?: readonly string[];
  readonly tags: readonly string[];
  /** The city of the post, by which people find what is near them. */
  readonly city?: string;
  readonly daysAgo: number;
  readonly heat: 1 | 2 | 3 | 4 | 5;
  readonly prompt?: string;
  /**
   * The comments, each as a line such as `name：words`. With `> ` in front, a line replies to the thread
   * above. `> name@other：words` replies to a person in it.
   */
  readonly talk?: string;
}

interface Remark {
  readonly by: string;
  readonly words: string;
  /** Where in the talk the thread's first remark is. Missing for that remark itself. */
  readonly head?: number;
  /** The person in the thread whom the remark answers, unless it answers the first remark. */
  readonly to?: string;
}

const LINE = /^(> )?([^@：]+)(?:@([^：]+))?：(.+)$/;

export function readComments(talk: string): Remark[] {
  let head = 0;
  return talk
    .trim()
    .split("\n")
    .map((line, index) => {
      const [, isReply, by, to, words] = LINE.exec(line) ?? [];
      if (!by || !words) throw new Error(`Nobody says this: ${line}`);
      if (isReply) return { by, words, head, ...(to && { to }) };
      head = index;
      return { by, words };
    });
}
