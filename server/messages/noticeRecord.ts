/*
 * Builds the record of a notice for one reader, joining what the notice stored with the present
 * state of accounts, posts and comments. People, posts and comments that can't be found leave
 * their fields undefined, except that a missing answered comment counts as deleted.
 */
import type { Backend } from "../Backend";
import type { Account } from "../people/Accounts";
import { EVERYONE, type Notice, NOTICE_KINDS } from "./Notice";
import { personRecord } from "../people/personRecord";

export function noticeRecord(backend: Backend, notice: Notice, reader: Account) {
  const { accounts, community, posts, relations } = backend;
  const from = notice.fromAccountId && accounts.get(notice.fromAccountId);
  const post = notice.post && posts.get(notice.post.id);
  // The post's id is sent in any case, its title and cover only while the reader may see it.
  const isThere = post !== undefined && community.maySee(post, reader);
  return {
    message_id: notice.id,
    message_type: NOTICE_KINDS.indexOf(notice.kind),
    title: notice.title,
    content: notice.content,
    cover_url: notice.imageUrl,
    link_url: notice.linkUrl,
    link_name: notice.linkName,
    created_at: new Date(arrivalOf(notice, reader)).toISOString(),
    user_info: from ? personRecord(from) : undefined,
    is_followed: from ? relations.isFollowing(reader.id, from.id) : undefined,
    post_info: notice.post && {
      post_id: notice.post.id,
      ...(isThere && { title: notice.post.title, post_cover_url: notice.post.coverUrl }),
    },
    post_user_id: post?.authorId,
    ...(notice.commentId && commentPart(backend, notice, reader)),
  };
}

/**
 * A notice to everybody never seems older than the reader's account: created at 100, it shows 300
 * to someone who joined at 300, and 100 to someone who joined at 50.
 */
function arrivalOf({ accountId, createdAt }: Notice, reader: Account): number {
  return accountId === EVERYONE ? Math.max(createdAt, reader.createdAt) : createdAt;
}

function commentPart(
  { comments, community }: Backend,
  { commentId = "", toComment }: Notice,
  reader: Account,
) {
  const comment = comments.get(commentId);
  // Looked up anew, so that the reader gets the comment's present text instead of the copy in the
  // notice.
  const answered = toComment && comments.get(toComment.id);
  return {
    comment_id: commentId,
    // The app looks for the comment's id in this field first.
    reply_comment_id: commentId,
    parent_comment_id: comment?.rootId,
    reply_count: comment && comments.countReplies(comment, community.hiddenFrom(reader)),
    is_liked: comments.isLiked(reader.id, commentId),
    to_comment_info: toComment && {
      comment_id: toComment.id,
      content: answered?.content ?? "",
      is_deleted: answered?.isDeleted ?? true,
    },
  };
}
