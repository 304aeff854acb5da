/*
 * Turns follows, likes, favorites and comments into notices for the people they concern, leaving
 * out people's own acts. Marks that can be undone get an id built from their parts, so that
 * undoing can name the notice directly. Notices of comments get random ids and are withdrawn by
 * the comment's id.
 */
import type { Comment } from "../posts/Comment";
import type { Comments } from "../posts/Comments";
import type { Post } from "../posts/Post";
import type { Posts } from "../posts/Posts";
import type { Notice } from "./Notice";
import type { Notices } from "./Notices";

const POST_MARKS = {
  LIKE: { kind: "post_like", title: "赞了你的作品" },
  FAVORITE: { kind: "post_favorite", title: "收藏了你的作品" },
} as const;

type Mark = Omit<Notice, "id" | "createdAt"> & { readonly fromAccountId: string };

export class News {
  constructor(
    private readonly notices: Notices,
    private readonly posts: Posts,
    private readonly comments: Comments,
  ) {}

  follow(isOn: boolean, fan: { id: string; name: string }, followedId: string, at?: number): void {
    const mark = {
      accountId: followedId,
      kind: "user_follow" as const,
      fromAccountId: fan.id,
      title: fan.name,
      content: "关注了你",
    };
    this.mark(isOn, mark, "", at);
  }

  postMark(
    isOn: boolean,
    action: keyof typeof POST_MARKS,
    post: Post,
    fromAccountId: string,
    at?: number,
  ): void {
    const mark = { ...POST_MARKS[action], fromAccountId, content: post.title, post: briefly(post) };
    this.mark(isOn, { ...mark, accountId: post.authorId }, post.id, at);
  }

  commentLike(isOn: boolean, comment: Comment, fromAccountId: string, at?: number): void {
    const mark = {
      accountId: comment.authorId,
      kind: "comment_like" as const,
      fromAccountId,
      title: "赞了你的评论",
      content: comment.content,
      post: briefly(this.posts.get(comment.postId)!),
      commentId: comment.id,
    };
    this.mark(isOn, mark, comment.id, at);
  }

  comment(comment: Comment): void {
    const { authorId } = this.posts.get(comment.postId)!;
    const addressee = this.addresseeOf(comment);
    // One comment can cause two notices, so neither may keep the comment's id from `about`;
    // undefined lets `Notices.add` pick a random one.
    const notice = { ...this.about(comment), id: undefined };
    if (addressee)
      this.notices.add({
        ...notice,
        accountId: addressee,
        kind: "comment_back",
        title: "回复了你的评论",
      });
    // The post's author hears of a comment once at most: if c answers b under a's post, b gets
    // "comment_back" and a "comment_post", but if c answers a there, a gets just "comment_back".
    if (authorId !== comment.authorId && authorId !== addressee)
      this.notices.add({
        ...notice,
        accountId: authorId,
        kind: "comment_post",
        title: "评论了你的作品",
        toComment: undefined,
      });
  }

  /**
   * Likes of the comment carry its id too, so their notices go along with those of the comment
   * itself.
   */
  removedComment(comment: Comment): void {
    this.notices.withdraw("commentId", comment.id);
  }

  about(comment: Comment): Notice {
    // A reply that names no comment counts as an answer to the root.
    const answeredId = comment.toCommentId ?? comment.rootId;
    const answered = answeredId === undefined ? undefined : this.comments.get(answeredId);
    return {
      id: comment.id,
      accountId: comment.authorId,
      kind: answered ? "comment_back" : "comment_post",
      fromAccountId: comment.authorId,
      title: answered ? "回复了评论" : "评论了作品",
      content: comment.content,
      post: briefly(this.posts.get(comment.postId)!),
      commentId: comment.id,
      toComment: answered && { id: answered.id, content: answered.content },
      createdAt: comment.createdAt,
    };
  }

  /**
   * Prefers the person replied to, then the root's author, and skips the writer: when b answers
   * b's own reply under a's root, a is told.
   */
  private addresseeOf({ authorId, rootId, toUserId }: Comment): string | undefined {
    const rootAuthorId = rootId === undefined ? undefined : this.comments.get(rootId)?.authorId;
    return [toUserId, rootAuthorId].find((id) => id !== undefined && id !== authorId);
  }

  private mark(isOn: boolean, mark: Mark, thing: string, at?: number): void {
    const { accountId, fromAccountId, kind } = mark;
    if (accountId === fromAccountId) return;
    // A like by a of b's post p becomes "post_like:a:b:p". Setting and undoing must build the same
    // id, so another format would no longer match notices already stored.
    const id = [kind, fromAccountId, accountId, thing].join(":");
    if (isOn) this.notices.add({ ...mark, id, createdAt: at });
    else this.notices.withdraw("id", id);
  }
}

const briefly = ({ id, title, coverUrl }: Post) => ({ id, title, coverUrl });
