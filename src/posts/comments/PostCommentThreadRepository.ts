/*
 * Ties a comment thread to one post on the server. CommentRepository is what the thread's
 * controller relies on, and the class fulfils it by adding the post's ids, the page sizes and the
 * analytics events to the calls in commentApi. It keeps no comments itself, and it passes totals
 * on to the counts shared with other views.
 */
import { isMe } from "../../api/isMe";
import { session } from "../../api/Session";
import type { Decision } from "../../kernel/Decision";
import { AnalyticsContentInteraction } from "../../services/analytics/AnalyticsContentInteraction";
import { type AnalysedPost, analyticsContentOf } from "../analyticsContentOf";
import { SOURCE, type Source } from "../marks/interactions";
import type { AnsweredComment, Comment } from "./Comment";
import { learnCommentCount } from "./commentCounts";
import {
  type CommentPage,
  commentLikes,
  createComment,
  deleteComment,
  getPostComments,
} from "./commentApi";

export interface WrittenComment {
  readonly content: string;
  readonly answered?: AnsweredComment | undefined;
  readonly toUserId?: string | undefined;
}

export interface CommentRepository {
  readonly postId: string;
  /** Undefined for a guest. */
  readonly visitorId: string | undefined;
  isVisitor(personId: string): boolean;
  load(page: number): Promise<CommentPage>;
  loadReplies(rootId: string, page: number): Promise<CommentPage>;
  /**
   * `once` is a key made for each comment, so that a repeated request doesn't publish it twice. `onLost` is
   * called if the network fails while the comment is being sent. Gives undefined for a published comment whose
   * id is unknown.
   */
  create(comment: WrittenComment, once: string, onLost?: () => void): Promise<Comment | undefined>;
  delete(comment: Comment, once: Decision): Promise<void>;
  /** Likes the comment, or takes the like back. */
  like(comment: Comment): Promise<unknown>;
  /**
   * Called with each total the controller sets, whether loaded or changed by one after a comment
   * is added or deleted.
   */
  learnTotal?(total: number): void;
}

type CommentedPost = AnalysedPost & { readonly userId: string };

/**
 * The page sizes must stay the same from page to page: if page 2 were asked for with another size,
 * comments would be skipped or repeated.
 */
const THREADS = 20;
const REPLIES = 10;

export class PostCommentThreadRepository implements CommentRepository {
  readonly isVisitor = isMe;

  /**
   * The source is a function because it is read anew for each comment that is sent.
   */
  constructor(
    private readonly post: CommentedPost,
    private readonly source: () => Source = () => SOURCE.elsewhere,
  ) {}

  get postId() {
    return this.post.id;
  }

  get visitorId() {
    return session.currentUser?.id;
  }

  load(page: number) {
    return getPostComments({ ...this.ids, page, size: THREADS });
  }

  loadReplies(rootId: string, page: number) {
    return getPostComments({ ...this.ids, rootId, page, size: REPLIES });
  }

  create(comment: WrittenComment, once: string, onLost?: () => void) {
    const event = AnalyticsContentInteraction.forComment(analyticsContentOf(this.post));
    return createComment({ ...this.ids, ...comment, source: this.source() }, event, once, onLost);
  }

  delete(comment: Comment, once: Decision) {
    const content = analyticsContentOf(this.post);
    const event = AnalyticsContentInteraction.forCommentDelete(content, comment.id);
    return deleteComment(comment, event, once);
  }

  /**
   * The rootId passed along matters: if the like has to be checked, it decides whether the comment
   * is sought among the post's comments or a thread's replies.
   */
  like(comment: Comment) {
    return commentLikes.flip(comment.id, { ...comment, postId: this.post.id });
  }

  learnTotal(total: number) {
    learnCommentCount(this.post.id, total);
  }

  private get ids() {
    return { postId: this.post.id, postUserId: this.post.userId };
  }
}
