/*
 * Works out what a comment notice answers: the comment that began the thread, the quoted text or
 * its deletion, and whether the post's author wrote the notice. The same fact may sit under
 * several names and at several depths, so the helpers go through places and names in a fixed order
 * and take the first filled value. Changing that order changes which value wins.
 */
import { MESSAGE_TYPES, type MessageApiRecord } from "../../api/MessageApiRecord";
import { RecordReader } from "../../kernel/RecordReader";

export interface CommentContext {
  /** The id of the comment that began the thread. Undefined if that is the notice's own comment. */
  readonly rootId: string | undefined;
  readonly postUserId: string;
  readonly isByPostAuthor: boolean;
  readonly quote: string;
  /**
   * True only beside an empty quote.
   */
  readonly isQuoteDeleted: boolean;
}

const QUOTES = ["quoted_content", "origin_content", "reply_to_content"];
const PARENTS = ["to_comment_info", "to_comment", "parent_comment"];
const PARENT_IDS = ["to_comment_id", "parent_comment_id", "reply_to_comment_id", "parent_id"];
const DELETED_STATUS = "2";

export function readCommentContext(notice: MessageApiRecord): CommentContext {
  const { commentId, raw, userId } = notice;
  const record = new RecordReader(raw);
  const comments = [record, record.inner("target_comment", "comment", "reply_comment")];
  // Parent ids come first, since comment_id may be the notice's own. With comment_id 2 and
  // to_comment.id 1, the second step finds 1; with reply_comment_id 2 and comment_id 1, only the
  // last step finds it.
  const rootId =
    idIn(comments, "parent_comment_id", "root_comment_id", "to_comment_id") ??
    idIn(parentsIn([record]), "comment_id", "id") ??
    idIn(comments, "comment_id");
  const post = record.inner("related", "post", "post_info", "work");
  const postUserId =
    textIn([record, post], "post_user_id", "author_user_id") ??
    post.filledText("user_id", "author_id") ??
    "";
  // An unknown author is "", which must not count as equal to an empty userId.
  return {
    rootId: rootId === commentId ? undefined : rootId,
    postUserId,
    isByPostAuthor: postUserId !== "" && postUserId === userId,
    ...readQuote(record, notice.messageType),
  };
}

function readQuote(record: RecordReader, messageType: number) {
  const content = record.inner("message_content");
  const places = [record, content, record.inner("comment"), content.inner("comment")];
  const parents = parentsIn(places);
  const quote =
    record.inner("to_comment_info").filledText("content") ??
    textIn(places, ...QUOTES) ??
    textIn(parents, "content", "comment_content", "reply_content") ??
    textIn([record, content], "post_title");
  // Found text settles the matter, even if a parent is flagged as deleted.
  if (quote) return { quote, isQuoteDeleted: false };

  // Under a plain comment, a parent must be both named and marked: { id: 1, status: 2 } counts as
  // deleted, the id alone doesn't.
  const hasParent = !!(idIn(places, ...PARENT_IDS) ?? idIn(parents, "comment_id", "id"));
  const isDeleted = parents.some(
    (parent) =>
      parent.flag("is_deleted", "deleted", "delete_flag") ||
      parent.filledText("status") === DELETED_STATUS,
  );
  // If a reply names the answered comment but quotes nothing, that comment counts as deleted.
  const isQuoteDeleted =
    messageType === MESSAGE_TYPES.commentReply
      ? hasParent || isDeleted
      : messageType === MESSAGE_TYPES.postComment && hasParent && isDeleted;
  return { quote: "", isQuoteDeleted };
}

/**
 * Tries all names in one record before the next record, so the place outranks the name.
 */
function textIn(records: readonly RecordReader[], ...names: string[]): string | undefined {
  return records.map((record) => record.filledText(...names)).find(Boolean);
}

const parentsIn = (places: readonly RecordReader[]) =>
  places.flatMap((place) => PARENTS.map((name) => place.inner(name)));

/** "0" stands for no comment. */
function idIn(records: readonly RecordReader[], ...names: string[]): string | undefined {
  // Looks for one name in all records before the next name, so here the name outranks the place.
  return names
    .flatMap((name) => records.map((record) => record.filledText(name)))
    .find((id) => id && id !== "0");
}
