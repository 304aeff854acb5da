/** A kind's place in this list, counted from 0, is its number in the API. */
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

/** The `accountId` of a notice to everybody. */
export const EVERYONE = "everyone";

export interface Notice {
  readonly id: string;
  readonly accountId: string;
  readonly kind: NoticeKind;
  /** The person who caused the notice. Missing for the outcome of a review, for example. */
  readonly fromAccountId?: string;
  readonly title: string;
  readonly content: string;
  readonly linkUrl?: string;
  readonly linkName?: string;
  readonly imageUrl?: string;
  readonly post?: { readonly id: string; readonly title: string; readonly coverUrl: string };
  /** The comment that was written or liked. */
  readonly commentId?: string;
  /** The comment that a reply answers. Only notices of the kind "comment_back" have it. */
  readonly toComment?: { readonly id: string; readonly content: string } | undefined;
  readonly createdAt: number;
}
