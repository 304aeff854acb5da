/** In the order of the numbers that stand for them in messages, from 0. */
export const NOTICE_KINDS = [
  "post_like",
  "post_favorite",
  "user_follow",
  "comment_back",
  "comment_like",
  "comment_post",
  "system",
  "activity",
] as const;

export interface Notice {
  readonly id: string;
  readonly accountId: string;
  readonly kind: (typeof NOTICE_KINDS)[number];
  /** Who caused it; the house itself when missing. */
  readonly fromAccountId?: string;
  readonly title: string;
  readonly content: string;
  readonly createdAt: number;
  isRead: boolean;
}
