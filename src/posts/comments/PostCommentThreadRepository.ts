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
  /** To whom it speaks, if to anybody else. */
  readonly toUserId?: string | undefined;
}

/** Where a thread gets its comments from, and puts those that are written. */
export interface CommentRepository {
  readonly postId: string;
  /** Who is signed in. */
  readonly visitorId: string | undefined;
  load(page: number): Promise<CommentPage>;
  loadReplies(rootId: string, page: number): Promise<CommentPage>;
  /**
   * `once` is made for each comment, so that a repeated request doesn't write it twice. Calls `onLost` when it
   * has to wait for the network.
   */
  create(comment: WrittenComment, once: string, onLost?: () => void): Promise<Comment>;
  delete(comment: Comment, once: Decision): Promise<void>;
  /** Likes the comment or takes that back. */
  like(comment: Comment): Promise<unknown>;
  /** Hears how many comments there are in all, whenever that changes. */
  learnTotal?(total: number): void;
}

type CommentedPost = AnalysedPost & { readonly userId: string };

const THREADS = 20;
const REPLIES = 10;

/** The comments of one post, on the server. */
export class PostCommentThreadRepository implements CommentRepository {
  /** `source` is asked as each comment is sent. */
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
