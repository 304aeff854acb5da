/*
 * Runs each new post through a waiting time and then a word check on its title and description.
 * `submit` stores the post as waiting, with the time its review is due. Nothing is decided until
 * `settle` is called: it takes the posts that `Posts` reports as reviewed, records each outcome,
 * and tells the author by notice and by push.
 */
import type { Notices } from "../messages/Notices";
import type { Pushes } from "../messages/Pushes";
import type { Store } from "../store";
import { type NewPost, type Post, REVIEW } from "./Post";
import type { Posts } from "./Posts";

/**
 * Has no `g` flag on purpose of use: with one, `test` would carry its position from one post to
 * the next. "加 VX" matches too, through `\s*` and `i`.
 */
const FORBIDDEN = /加\s*(微信|vx)|代开发票|赌博|刷单/i;

export class Reviews {
  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly posts: Posts,
    private readonly notices: Notices,
    private readonly pushes: Pushes,
    private readonly thinkingMs: number,
  ) {}

  submit(post: NewPost): Post {
    const reviewAt = this.clock() + this.thinkingMs;
    const [submitted] = this.posts.addAll([{ ...post, review: REVIEW.waiting, reviewAt }]);
    return submitted!;
  }

  settle(): void {
    const reviewed = this.posts.reviewed();
    if (reviewed.length === 0) return;
    this.store.transaction(() => reviewed.forEach((post) => this.decide(post)));
  }

  private decide(post: Post): void {
    // The line break keeps a word such as 赌博 from forming across title and description. 加 at the
    // end of the title still matches 微信 after it, as `\s*` spans the break.
    const isFine = !FORBIDDEN.test(`${post.title}\n${post.description}`);
    this.posts.setReview(post.id, isFine ? REVIEW.approved : REVIEW.failed);
    this.tell(post, isFine);
    this.pushes.send(post.authorId, "review", {
      title: isFine ? "作品已通过审核" : "作品未通过审核",
      body: post.title,
      route: `${isFine ? "/my/publish" : "/my/review-fail"}?id=${encodeURIComponent(post.id)}`,
    });
  }

  tell(post: Post, isFine: boolean, createdAt?: number): void {
    this.notices.add({
      createdAt,
      accountId: post.authorId,
      kind: "system",
      title: isFine ? "作品已通过审核" : "作品未通过审核",
      content: isFine
        ? `已发布：${post.title}`
        : `含有广告或违规内容，没有公开，也不能修改。请去掉这些内容后另发一个作品。原作品：${post.title}`,
      post: { id: post.id, title: post.title, coverUrl: post.coverUrl },
    });
  }
}
