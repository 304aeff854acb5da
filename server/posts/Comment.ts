export interface Comment {
  readonly id: string;
  readonly postId: string;
  readonly authorId: string;
  readonly content: string;
  /** The id of the comment that began the thread. That comment itself has none. */
  readonly rootId?: string | undefined;
  /**
   * The reply that this one answers, and the person to whom it is addressed. Missing if it answers the
   * thread's first comment.
   */
  readonly toCommentId?: string | undefined;
  readonly toUserId?: string | undefined;
  /** The province from which the comment was written. */
  readonly region: string;
  readonly createdAt: number;
  readonly isDeleted: boolean;
  readonly likeCount: number;
}

/** A comment to add. Unless it says otherwise, it is written now, and liked by nobody yet. */
export type NewComment = Pick<Comment, "postId" | "authorId" | "content"> &
  Partial<Omit<Comment, "isDeleted">>;
