import type { Post } from "./Post";
import type { Posts, Wanted } from "./Posts";

/** How many others come before somebody gets the same post again. */
const REPEATS_AFTER = 100;

/** Hot posts without an end. It remembers what each visitor got lately, and sends something else. */
export class PostStream {
  private readonly posts: Posts;
  /** By visitor, the newest last. */
  private readonly sent = new Map<string, readonly string[]>();

  constructor(posts: Posts) {
    this.posts = posts;
  }

  next(visitor: string, wanted: Wanted, size: number): Post[] {
    const lately = this.sent.get(visitor) ?? [];
    const others = this.posts.mixture({ ...wanted, exceptIds: lately }, size);
    const given = [...others, ...this.again(lately, wanted, size - others.length)];
    const ids = given.map(({ id }) => id);
    const former = lately.filter((id) => !ids.includes(id));
    this.sent.set(visitor, [...former, ...ids].slice(-REPEATS_AFTER));
    return given;
  }

  /** Where there are too few others: what was sent the longest ago. */
  private again(lately: readonly string[], wanted: Wanted, size: number): Post[] {
    if (size === 0 || lately.length === 0) return [];
    const all = { page: 1, size: REPEATS_AFTER };
    const { posts } = this.posts.find({ ...wanted, ids: lately }, "hot", all);
    return posts.toSorted((a, b) => lately.indexOf(a.id) - lately.indexOf(b.id)).slice(0, size);
  }
}
