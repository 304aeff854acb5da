/*
 * Decides which posts and comments a visitor may open, by joining what is stored with the
 * relations that hide people. What is missing and what is hidden are refused with the same 404, so
 * the answer doesn't tell them apart.
 */
import type { Account } from "../people/Accounts";
import { Refusal } from "../Refusal";
import type { Relations } from "../people/Relations";
import type { Comment } from "./Comment";
import type { Comments } from "./Comments";
import type { Post } from "./Post";
import type { Posts } from "./Posts";
import { isPrivate } from "./privatePosts";

export class Community {
  constructor(
    private readonly posts: Posts,
    private readonly comments: Comments,
    private readonly relations: Relations,
  ) {}

  hiddenFrom(visitor: Account | undefined): string[] {
    return visitor ? [...this.relations.hiddenFrom(visitor.id)] : [];
  }

  findPost(id: string, visitor: Account | undefined): Post {
    const post = this.posts.get(id);
    if (post && this.maySee(post, visitor)) return post;
    throw new Refusal(404, "帖子不存在或已删除");
  }

  findComment(id: string, visitor: Account | undefined): Comment {
    const comment = this.comments.get(id);
    // Deleted comments still have a row, so finding one isn't enough.
    const isThere = comment && !comment.isDeleted && !this.isHidden(comment.authorId, visitor);
    if (!isThere) throw new Refusal(404, "评论不存在或已删除");
    // Called for its refusal alone: a comment can't be opened if its post can't.
    this.findPost(comment.postId, visitor);
    return comment;
  }

  /** Visitors may still open a post that they have reported. */
  maySee(post: Post, visitor: Account | undefined): boolean {
    // Comes first, so that authors can open their own private posts.
    if (post.authorId === visitor?.id) return true;
    return !isPrivate(post) && !this.isHidden(post.authorId, visitor);
  }

  private isHidden(id: string, visitor: Account | undefined): boolean {
    return this.hiddenFrom(visitor).includes(id);
  }
}
