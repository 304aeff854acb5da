export interface Comment {
  readonly id: string;
  readonly postId: string;
  readonly authorId: string;
  readonly content: string;
  /** The comment at the head of the thread; missing for that one itself. */
  readonly rootId?: string | undefined;
  /** What a reply answers, when that isn't the head of the thread; and whom. */
  readonly toCommentId?: string | undefined;
  readonly toUserId?: string | undefined;
  /** The province that it was written from. */
  readonly region: string;
  readonly createdAt: number;
  readonly isDeleted: boolean;
  readonly likeCount: number;
}

/** A comment as it comes in. What is missing is usual: of now, and liked by nobody yet. */
export type NewComment = Pick<Comment, "postId" | "authorId" | "content"> &
  Partial<Omit<Comment, "isDeleted">>;
