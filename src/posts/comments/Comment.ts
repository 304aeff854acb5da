import { type Person, readPerson } from "../../api/Person";
import { RecordReader } from "../../kernel/RecordReader";

/** `commentLikes.isOn(id)` tells whether the signed-in person likes the comment now. */
export interface Comment {
  readonly id: string;
  readonly postId: string;
  /** The id of the top-level comment whose thread this reply belongs to. Missing for a top-level comment. */
  readonly rootId?: string | undefined;
  readonly content: string;
  readonly author: Person;
  readonly isByPostAuthor: boolean;
  readonly addressee?: { readonly id: string; readonly name: string } | undefined;
  /** The province that the comment was written from. */
  readonly region: string;
  readonly createdAt?: Date | undefined;
  readonly isDeleted: boolean;
  readonly likes: number;
  readonly isLiked: boolean;
  readonly replyCount: number;
  /** The replies that were loaded with the comment. The server may have more. */
  readonly replies: readonly Comment[];
}

export type AnsweredComment = Pick<Comment, "id" | "rootId" | "content" | "author" | "addressee">;

export const COMMENT_IDS = ["comment_id", "id"];

export function readComment(record: RecordReader): Comment {
  const comment = readHighlightedComment(record);
  if (!comment.id) throw new Error("A comment without an id");
  return comment;
}

/** Also accepts a comment without an id. */
export function readHighlightedComment(record: RecordReader): Comment {
  const replies = record.list(["replies", "children", "sub_comments"], readComment);
  return {
    id: record.optionalId(...COMMENT_IDS) ?? "",
    postId: record.text("post_id"),
    rootId: record.optionalId("parent_comment_id"),
    content: record.text("content"),
    author: readAuthor(record),
    isByPostAuthor: record.flag("is_author"),
    addressee: readAddressee(record),
    region: record.text("user_address"),
    createdAt: record.date("created_at"),
    isDeleted: record.flag("is_deleted"),
    likes: record.integer("like_count"),
    isLiked: record.flag("is_liked", "like_status", "is_active", "liked"),
    replyCount: record.optionalInteger("comment_num", "reply_count") ?? replies.length,
    replies,
  };
}

function readAuthor(record: RecordReader): Person {
  const { user_id, user_name, user_avatar } = record.source;
  const author = record.inner("user_info").source;
  return readPerson(new RecordReader({ user_id, user_name, user_avatar, ...author }));
}

function readAddressee(record: RecordReader) {
  const id = record.optionalId("reply_to_user_id");
  return id ? { id, name: record.text("reply_to_user_name") } : undefined;
}
