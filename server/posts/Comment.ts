export interface Comment {
  readonly id: string;
  readonly postId: string;
  readonly authorId: string;
  readonly content: string;
  /** The id of the comment that began the thread. That comment itself has none. */
  readonly rootId?: string | undefined;
  /** Missing in the thread's first comment and in replies to it. */
  readonly toCommentId?: string | undefined;
  readonly toUserId?: string | undefined;
  /** A province. */
  readonly region: string;
  readonly createdAt: number;
  readonly isDeleted: boolean;
  readonly likeCount: number;
}

export type NewComment = Pick<Comment, "postId" | "authorId" | "content"> &
  Partial<Omit<Comment, "isDeleted">>;
