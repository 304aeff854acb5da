import { MESSAGE_TYPES, type MessageApiRecord } from "../../api/MessageApiRecord";
import { RecordReader } from "../../kernel/RecordReader";

/** Where a comment stands: what only the list of comments needs to know. */
export interface CommentContext {
  /** The head of the thread, when the comment isn't that itself. */
  readonly rootId: string | undefined;
  readonly postUserId: string;
  readonly isByPostAuthor: boolean;
  /** What it answers; none when that is gone. */
  readonly quote: string;
  readonly isQuoteDeleted: boolean;
}

const QUOTES = ["quoted_content", "origin_content", "reply_to_content"];

export function readCommentContext(notice: MessageApiRecord): CommentContext {
  const { commentId, messageType, raw, userId } = notice;
  const record = new RecordReader(raw);
  const rootId = record.filledText("parent_comment_id", "root_comment_id");
  const postUserId =
    record.filledText("post_user_id", "author_user_id") ??
    record.inner("post_info", "post").filledText("user_id", "author_id") ??
    "";
  const answered = record.inner("to_comment_info", "to_comment", "parent_comment");
  const quote = answered.filledText("content", "comment_content") ?? record.filledText(...QUOTES);
  return {
    rootId: rootId === commentId ? undefined : rootId,
    postUserId,
    isByPostAuthor: postUserId !== "" && postUserId === userId,
    quote: quote ?? "",
    // A reply always answers something.
    isQuoteDeleted: !quote && messageType === MESSAGE_TYPES.commentReply,
  };
}
