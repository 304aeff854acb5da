/*
 * Builds the reply record for one comment from the comment, its post and the visitor. Accounts are
 * looked up at each call, so names and avatars are the current ones, and an author without an
 * account leaves these fields undefined.
 */
import type { Backend } from "../Backend";
import type { Account } from "../people/Accounts";
import { personRecord } from "../people/personRecord";
import type { Comment } from "./Comment";
import type { Post } from "./Post";

export function commentRecord(
  { accounts, comments, community }: Backend,
  comment: Comment,
  post: Post,
  visitor?: Account,
) {
  const author = accounts.get(comment.authorId);
  // An empty or missing `toUserId` falls through `&&` unchanged, so this may hold a falsy value
  // instead of an account. The record therefore tests it before reading the name.
  const answered = comment.toUserId && accounts.get(comment.toUserId);
  return {
    comment_id: comment.id,
    post_id: comment.postId,
    parent_comment_id: comment.rootId,
    user_id: comment.authorId,
    user_name: author?.name,
    user_avatar: author?.avatarUrl,
    user_info: author && personRecord(author),
    user_address: comment.region,
    content: comment.content,
    to_comment_id: comment.toCommentId,
    reply_to_user_id: comment.toUserId,
    reply_to_user_name: answered ? answered.name : undefined,
    comment_num: comments.countReplies(comment, community.hiddenFrom(visitor)),
    like_count: comment.likeCount,
    is_liked: visitor !== undefined && comments.isLiked(visitor.id, comment.id),
    is_author: comment.authorId === post.authorId,
    is_deleted: comment.isDeleted,
    created_at: new Date(comment.createdAt).toISOString(),
  };
}
