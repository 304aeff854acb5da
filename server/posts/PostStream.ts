import type { Post } from "./Post";
import type { Posts, Wanted } from "./Posts";

/** A post comes again only after this many others, if there are enough. */
const REPEATS_AFTER = 100;
/** Loads three times as many posts as are asked for, and picks among them. */
const CHOICE = 3;

export class PostStream {
  private readonly sent = new Map<string, readonly Post[]>();

  constructor(private readonly posts: Posts) {}

  next(visitor: string, wanted: Wanted, size: number): Post[] {
    const lately = this.sent.get(visitor) ?? [];
    const exceptIds = lately.map(({ id }) => id);
    const choice = this.posts.mixture({ ...wanted, exceptIds }, CHOICE * size);
    const others = leastSeenFirst(choice, lately).slice(0, size);
    const given = [...others, ...this.again(exceptIds, wanted, size - others.length)];
    const ids = new Set(given.map(({ id }) => id));
    const former = lately.filter(({ id }) => !ids.has(id));
    this.sent.set(visitor, [...former, ...given].slice(-REPEATS_AFTER));
    return given;
  }

  /** Repeats the posts that were sent the longest ago, when there are too few others. */
  private again(ids: readonly string[], wanted: Wanted, size: number): Post[] {
    if (size === 0 || ids.length === 0) return [];
    return this.posts.find({ ...wanted, ids }, "given", { page: 1, size }).posts;
  }
}

/** Moves a post back if one in `lately`, or an earlier one in `choice`, has the same `mediaUrls[0]`. */
export function leastSeenFirst(choice: readonly Post[], lately: readonly Post[]): Post[] {
  const times = new Map<string | undefined, number>();
  const see = ({ mediaUrls: [video] }: Post) => {
    const seen = times.get(video) ?? 0;
    times.set(video, seen + 1);
    return seen;
  };
  lately.forEach(see);
  const seen = new Map(choice.map((post) => [post, see(post)]));
  return choice.toSorted((a, b) => seen.get(a)! - seen.get(b)!);
}
