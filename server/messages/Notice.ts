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

export type NoticeKind = (typeof NOTICE_KINDS)[number];

/** Stands in a notice's `accountId` when the house tells something to all. */
export const EVERYONE = "everyone";

export interface Notice {
  readonly id: string;
  /** Whom it is for. */
  readonly accountId: string;
  readonly kind: NoticeKind;
  /** Who caused it; the house itself when missing. */
  readonly fromAccountId?: string;
  readonly title: string;
  readonly content: string;
  readonly linkUrl?: string;
  readonly linkName?: string;
  readonly imageUrl?: string;
  readonly post?: { readonly id: string; readonly title: string; readonly coverUrl: string };
  /** The comment that was written or liked. */
  readonly commentId?: string;
  /** What a reply answers. */
  readonly toComment?: { readonly id: string; readonly content: string } | undefined;
  readonly createdAt: number;
}
