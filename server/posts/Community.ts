import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { Refusal } from "../Refusal";
import { Relations } from "../people/Relations";
import type { Comment } from "./Comment";
import { Comments } from "./Comments";
import { Deeds } from "./Deeds";
import { type Post, REVIEW, SCOPE } from "./Post";
import { Posts } from "./Posts";

/** Posts with what people say and do about them, and who may see it. */
export class Community {
  readonly backend: Backend;
  readonly posts: Posts;
  readonly comments: Comments;
  readonly deeds: Deeds;
  readonly relations: Relations;

  constructor(backend: Backend) {
    const { clock, store } = backend;
    this.backend = backend;
    this.posts = new Posts(store, clock);
    this.comments = new Comments(store, clock);
    this.deeds = new Deeds(store, clock);
    this.relations = new Relations(store, clock);
  }

  /** The ids of those whom the visitor must not meet. */
  hiddenFrom(visitor: Account | undefined): string[] {
    return visitor ? [...this.relations.hiddenFrom(visitor.id)] : [];
  }

  /** Answers for what the visitor may not see as if it didn't exist. */
  findPost(id: string, visitor: Account | undefined): Post {
    const post = this.posts.get(id);
    if (post && this.maySee(post, visitor)) return post;
    throw new Refusal(404, "帖子不存在或已删除");
  }

  findComment(id: string, visitor: Account | undefined): Comment {
    const comment = this.comments.get(id);
    const isThere = comment && !comment.isDeleted && !this.isHidden(comment.authorId, visitor);
    if (!isThere) throw new Refusal(404, "评论不存在或已删除");
    this.findPost(comment.postId, visitor);
    return comment;
  }

  private maySee({ authorId, review, scope }: Post, visitor: Account | undefined): boolean {
    if (authorId === visitor?.id) return true;
    const isOpen = review === REVIEW.approved && scope !== SCOPE.nowhere;
    return isOpen && !this.isHidden(authorId, visitor);
  }

  private isHidden(id: string, visitor: Account | undefined): boolean {
    return this.hiddenFrom(visitor).includes(id);
  }
}
