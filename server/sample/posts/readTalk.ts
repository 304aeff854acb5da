export interface Remark {
  readonly by: string;
  readonly words: string;
  /** The remark at the head of the thread, by its place in the talk; missing for that one itself. */
  readonly head?: number;
  /** Whom in the thread it answers, when that isn't its head. */
  readonly to?: string;
}

const LINE = /^(> )?([^@：]+)(?:@([^：]+))?：(.+)$/;

/** Reads a talk written down in the way that `SamplePost` describes. */
export function readTalk(talk: string): Remark[] {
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
